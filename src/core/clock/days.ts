const HOUR = 3600 * 1000;
const DAY = 24 * HOUR;

/** The local midnight before a moment. */
export const getNormalTime = (ms: number): number => new Date(ms).setHours(0, 0, 0, 0);

/** Days have 23 to 25 hours, and a clock that was set back begins none. An unreadable last day is over. */
export const isNewDay = (midnight: number, lastDay: number): boolean => !(Math.round((midnight - lastDay) / DAY) < 1);

/** Events keep one calendar for all players, wherever they are: that of UTC+8. */
export const eventDay = (ms: number): number => Math.floor((ms + 8 * HOUR) / DAY);
