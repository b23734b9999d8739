let clock: () => number = Date.now;

/** The time of day in ms. Nothing else in the game asks the system for it. */
export const now = (): number => clock();

export function useNow(fn: () => number = Date.now): void {
  clock = fn;
}
