let source: () => number = Math.random;

/** Uniform in [0, 1). All chance outside the battle comes from here. */
export const random = (): number => source();

export function useRandom(fn: () => number = Math.random): void {
  source = fn;
}
