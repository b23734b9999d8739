/** Seconds that each player has to choose bans, and seconds from the last ban to the battle. */
export const TURN = 8;
export const START = 3;

/** Adds a ban, or removes it if it was already chosen. Above `most`, the oldest ban is dropped. */
export function choose(bans: readonly number[], kind: number, most: number): number[] {
  if (bans.includes(kind)) return bans.filter((one) => one !== kind);
  return most > 0 ? [...bans, kind].slice(-most) : [];
}
