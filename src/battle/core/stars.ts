/** Returns the value for a cannon with 6, with 7, or with 8 and more stars; `below` if it has fewer. */
export function byStar(star: number, below: number, six: number, seven: number, eight: number): number {
  if (star < 6) return below;
  if (star < 7) return six;
  return star < 8 ? seven : eight;
}
