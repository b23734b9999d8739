/** Rounds down; what is reached but for the error of a sum counts as reached. */
export const reached = (value: number): number => Math.floor(value + 1e-6);

/** A share in percent, with so many digits at most. */
export function percent(share: number, digits = 0, whole = Math.round): string {
  const fine = 10 ** digits;
  return `${whole(100 * fine * share) / fine}%`;
}
