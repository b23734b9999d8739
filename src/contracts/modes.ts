/** The page with the entries of the runes and the side modes. */
export interface TrialsApi {
  /** Returns whether one of the entries has something new for the player. */
  hasRedDot(): boolean;
}
