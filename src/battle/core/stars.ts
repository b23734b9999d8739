/** Returns the value for a cannon with 6, with 7, or with 8 and more stars; `below` if it has fewer. */
export const byStar = (star: number, below: number, six: number, seven: number, eight: number): number =>
  star < 6 ? below : star < 7 ? six : star < 8 ? seven : eight;
