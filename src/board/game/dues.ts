/**
 * What the player has won but what still flies to its counter. It is paid when it lands; whoever leaves the game
 * before that gets it at once.
 */
export class Dues {
  readonly #open = new Set<() => void>();

  /** Gives back what pays it, once, however often it is called. */
  owe(pay: () => void): () => void {
    const settle = () => {
      if (this.#open.delete(settle)) pay();
    };
    this.#open.add(settle);
    return settle;
  }

  /** True when something was still owed. */
  payAll(): boolean {
    const owed = this.#open.size > 0;
    for (const settle of [...this.#open]) settle();
    return owed;
  }
}
