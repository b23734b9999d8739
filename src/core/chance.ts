let source: () => number = Math.random;

/** Uniform in [0, 1). All chance outside the battle comes from here. */
export const random = (): number => source();

export function useRandom(fn: () => number = Math.random): void {
  source = fn;
}

/** Draws one of the weights by its share in their sum and gives its place. */
export function pick(weights: readonly number[]): number {
  let left = random() * weights.reduce((sum, weight) => sum + weight, 0);
  let drawn = -1;
  for (const [at, weight] of weights.entries()) {
    if (weight <= 0) continue;
    drawn = at;
    left -= weight;
    if (left < 0) break;
  }
  return drawn;
}
