import { reportError } from '../engine/failures.ts';

/**
 * Calls a function that answers through a callback, and passes on only the first answer. An error counts as an empty
 * answer. To stop waiting, call the returned function: that is an empty answer, too.
 */
export function askOnce<Answer>(ask: (answer: (it?: Answer) => void) => void, then: (it?: Answer) => void): () => void {
  let open = true;
  const answer = (it?: Answer) => {
    if (!open) return;
    open = false;
    then(it);
  };
  const fail = (error: unknown) => {
    answer();
    reportError(error);
  };
  try {
    // Some functions also return a promise, which can fail later.
    Promise.resolve<unknown>(ask(answer)).catch(fail);
  } catch (error) {
    fail(error);
  }
  return answer;
}

/** Returns whether a value is a whole number that isn't smaller than `least`. */
export const isCount = (it: unknown, least = 1): it is number => Number.isSafeInteger(it) && (it as number) >= least;

/** Returns what a function answers at once, or `own` if it fails or its answer isn't valid. */
export function valueOr<It>(read: () => It, isValid: (it: It) => boolean, fallback: It): It {
  try {
    const it = read();
    if (isValid(it)) return it;
  } catch (error) {
    reportError(error);
  }
  return fallback;
}
