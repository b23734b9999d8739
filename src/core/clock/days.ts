const HOUR = 3600 * 1000;
const DAY = 24 * HOUR;

const FIRST_DAY = Date.UTC(2025, 0, 1);

/** No phone had the game before: the battery was empty, and nothing is renewed by such a clock. */
export const hasLostDate = (ms: number): boolean => ms < FIRST_DAY;

/** The local midnight before a moment. */
export const getNormalTime = (ms: number): number => new Date(ms).setHours(0, 0, 0, 0);

/** Days have 23 to 25 hours. */
export const daysSince = (lastDay: number, midnight: number): number => Math.round((midnight - lastDay) / DAY);

/** From midnight to midnight, also where a day has 23 hours. */
export const daysLater = (ms: number, days: number): number => new Date(ms).setDate(new Date(ms).getDate() + days);

/** Events keep one calendar for all players, wherever they are: that of UTC+8. */
export const eventDay = (ms: number): number => Math.floor((ms + 8 * HOUR) / DAY);
