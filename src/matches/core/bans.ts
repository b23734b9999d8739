/** Seconds that a player has to choose, and from the last ban to the battle. */
export const TURN = 8;
export const START = 3;

/** A second choice takes the first back; one too many takes the place of the oldest. */
export function choose(bans: readonly number[], kind: number, most: number): number[] {
  if (bans.includes(kind)) return bans.filter((one) => one !== kind);
  return most > 0 ? [...bans, kind].slice(-most) : [];
}
