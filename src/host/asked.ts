import { failed } from '../engine/failures.ts';

/**
 * Asks for something that ends. Only the first answer counts, and whoever fails has answered. Whoever need not wait any
 * longer calls what comes back.
 */
export function asked<Answer>(ask: (answer: (it?: Answer) => void) => void, then: (it?: Answer) => void): () => void {
  let open = true;
  const answer = (it?: Answer) => {
    if (!open) return;
    open = false;
    then(it);
  };
  const fail = (error: unknown) => {
    answer();
    failed(error);
  };
  try {
    // Some answer by a promise, which can fail later.
    Promise.resolve<unknown>(ask(answer)).catch(fail);
  } catch (error) {
    fail(error);
  }
  return answer;
}

/** True for whole numbers from the least one on. */
export const isCount = (it: unknown, least = 1): it is number => Number.isSafeInteger(it) && (it as number) >= least;

/** What somebody says at once; `own` in place of what he can't say yet, or says wrongly. */
export function said<It>(ask: () => It, fits: (it: It) => boolean, own: It): It {
  try {
    const it = ask();
    if (fits(it)) return it;
  } catch (error) {
    failed(error);
  }
  return own;
}
