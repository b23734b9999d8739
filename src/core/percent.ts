/** Rounds down, but tolerates floating-point errors: 2.9999999 counts as 3. */
export const floorWithTolerance = (value: number): number => Math.floor(value + 1e-6);

/** Formats a fraction as a percentage with at most `digits` decimals. `round` is the rounding function. */
export function percent(share: number, digits = 0, round = Math.round): string {
  const scale = 10 ** digits;
  return `${round(100 * scale * share) / scale}%`;
}
