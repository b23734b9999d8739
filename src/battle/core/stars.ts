/** The value for 6, 7, or 8 and more stars; `below` for a cannon with fewer. */
export const byStar = (star: number, below: number, six: number, seven: number, eight: number): number =>
  star < 6 ? below : star < 7 ? six : star < 8 ? seven : eight;
