/** The page with the doors to the runes and the side modes. */
export interface TrialsApi {
  /** Something waits behind one of them. */
  calls(): boolean;
}
