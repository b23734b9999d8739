export interface ResearchApi {
  /** Research has changed, or a kind is new. True when the medal of its type has risen. */
  updateMedal(type: 1 | 2): boolean;
}

/** The rune board. */
export interface StoneApi {
  /** Opens the slots of a new best stage. */
  checkUnlock(): void;
  /** A slot is empty, and there is something for it. */
  waits(): boolean;
}
