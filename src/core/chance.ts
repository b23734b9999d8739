let source: () => number = Math.random;

/** Returns a random number in [0, 1) for everything but the battle and animations. Tests can control it. */
export const random = (): number => source();

/** Replaces the random source, for tests. Without an argument it restores `Math.random`. */
export function useRandom(fn: () => number = Math.random): void {
  source = fn;
}

/** Draws an index with probabilities proportional to the weights. Returns -1 if all weights are 0. */
export function pick(weights: readonly number[]): number {
  let left = random() * weights.reduce((sum, weight) => sum + weight, 0);
  let picked = -1;
  for (const [index, weight] of weights.entries()) {
    if (weight <= 0) continue;
    picked = index;
    left -= weight;
    if (left < 0) break;
  }
  return picked;
}
