const HOUR = 3600 * 1000;
const DAY = 24 * HOUR;

const FIRST_DAY = Date.UTC(2025, 0, 1);

/** Returns whether a time is before the first release. Some devices lose their date when the battery is empty. */
export const hasLostDate = (ms: number): boolean => ms < FIRST_DAY;

/** Returns the local midnight before a time. */
export const getNormalTime = (ms: number): number => new Date(ms).setHours(0, 0, 0, 0);

/** Returns the number of days between two midnights. A day has 23 to 25 hours. */
export const daysSince = (lastDay: number, midnight: number): number => Math.round((midnight - lastDay) / DAY);

/** Returns the same time of day some days later. */
export const daysLater = (ms: number, days: number): number => new Date(ms).setDate(new Date(ms).getDate() + days);

/**
 * Returns whether a new day has begun since `lastDay`, the midnight of the last one. A traveller's clock may go back
 * by one day, which is no new day. A last day farther in the future comes from a wrong clock, so a new day begins.
 */
export function isNewDay(lastDay: number, midnight: number): boolean {
  const days = daysSince(lastDay, midnight);
  return !hasLostDate(midnight) && days !== 0 && days !== -1;
}

/** Returns the number of the day in UTC+8, where most events begin at midnight for all players. */
export const eventDay = (ms: number): number => Math.floor((ms + 8 * HOUR) / DAY);
