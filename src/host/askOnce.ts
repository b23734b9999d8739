import { reportError } from '../engine/failures.ts';

/**
 * Calls a function that answers through a callback, and passes on only the first answer. An error counts as an empty
 * answer. To stop waiting, call the returned function: that is an empty answer, too.
 */
export function askOnce<Answer>(
  ask: (answer: (value?: Answer) => void) => void,
  onAnswer: (value?: Answer) => void,
): () => void {
  let isAnswered = false;
  const answer = (value?: Answer) => {
    if (isAnswered) return;
    isAnswered = true;
    onAnswer(value);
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

/** Returns whether a value is a whole number that isn't smaller than `min`. */
export const isCount = (value: unknown, min = 1): value is number =>
  Number.isSafeInteger(value) && (value as number) >= min;

/** Returns the result of a function, or `fallback` if it throws or the result isn't valid. */
export function valueOr<T>(read: () => T, isValid: (value: T) => boolean, fallback: T): T {
  try {
    const value = read();
    if (isValid(value)) return value;
  } catch (error) {
    reportError(error);
  }
  return fallback;
}
