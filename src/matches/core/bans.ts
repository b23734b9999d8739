/** Seconds that each player has to choose bans, and seconds from the last ban to the battle. */
export const TURN_SECONDS = 8;
export const COUNTDOWN_SECONDS = 3;

/** Adds a ban, or removes it if it was already chosen. Drops the oldest ban if there are more than `max`. */
export function toggleBan(bans: readonly number[], kind: number, max: number): number[] {
  if (bans.includes(kind)) return bans.filter((one) => one !== kind);
  return max > 0 ? [...bans, kind].slice(-max) : [];
}
