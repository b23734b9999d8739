/** Error reporting: when one part of the game fails, the error is reported here and the other parts go on. */

type Listener = (error: unknown) => void;

/** Errors that are already in the console. An error that repeats at every tick is logged only once. */
const logged = new Set<string>();
/** Maximum number of different errors to log. */
const MAX_LOGGED = 100;

const toConsole: Listener = (error) => {
  const text = error instanceof Error ? (error.stack ?? error.message) : String(error);
  if (logged.has(text) || logged.size >= MAX_LOGGED) return;
  logged.add(text);
  console.error(error);
};

/** Reports an error. */
export let reportError = toConsole;

/** Runs an action and reports its errors, so that the caller always goes on. */
export function runSafely(action: () => void): void {
  try {
    action();
  } catch (error) {
    reportError(error);
  }
}

/**
 * Replaces the function that receives errors; without an argument, they go to the console. Tests let it throw, which
 * ends the tick at once.
 */
export function onFailure(listener: Listener = toConsole): void {
  reportError = listener;
}
