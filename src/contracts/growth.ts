export interface ResearchApi {
  /** Updates the medal of a cannon type after research or a new kind of cannon. Returns true if the medal has risen. */
  updateMedal(type: 1 | 2): boolean;
}

/** The rune board. */
export interface StoneApi {
  /** Unlocks the slots that belong to a new best stage. */
  checkUnlock(): void;
  /** Returns whether a slot is empty and the player has a rune that fits. */
  hasFittingRune(): boolean;
}
