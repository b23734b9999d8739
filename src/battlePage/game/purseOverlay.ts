import { after } from '../../engine/clock.ts';
import { tween } from '../../engine/tween.ts';
import { Main } from '../../singletons.ts';
import { type Currency, Purse, purseOf } from '../../ui/purse.ts';

/** How long a purse stays visible after the last gain has arrived, in seconds. */
const VISIBLE_TIME = 0.8;

/** Distance between the diamond purse and a purse for gems, on pages that have none. */
const GEM_OFFSET = 190;

/** The purse to which a gain flies. */
interface PurseTarget {
  readonly purse: Purse;
  /** Has to be called when the gain has arrived. */
  close(): void;
}

/**
 * Shows a bright copy of a purse above a window that dims the page, so that gains can fly to it. On pages without such
 * a purse, it adds one.
 */
export class PurseOverlay {
  readonly #copies = new Map<Currency, PurseTarget & { flights: number }>();

  open(currency: Currency): PurseTarget | undefined {
    const original = purseOf(currency);
    const existing = this.#copies.get(currency);
    if (existing) {
      existing.flights++;
      return existing;
    }
    // The page isn't dimmed, or a window fills the screen and has its own purses.
    if (original && (!Main.covered || Main.hidden)) return { purse: original, close() {} };
    const beside = original ?? purseOf('diamond');
    if (!beside) return undefined;
    const purse = new Purse(currency, true);
    const { x, y } = beside.toWorld();
    purse.place(original ? x : x + GEM_OFFSET, y);
    purse.opacity = 0;
    Main.flights.add(purse, 0);
    tween<Purse>(purse).to(0.15, { opacity: 255 }).start();
    const copy = { purse, flights: 1, close: () => this.#close(currency) };
    this.#copies.set(currency, copy);
    return copy;
  }

  /** Removes the copy of a purse a moment after the last gain has arrived. */
  #close(currency: Currency): void {
    after(VISIBLE_TIME, () => {
      const copy = this.#copies.get(currency)!;
      if (--copy.flights > 0) return;
      this.#copies.delete(currency);
      // If the original purse isn't dimmed any more, remove the copy at once: they look the same.
      tween<Purse>(copy.purse)
        .to(Main.covered || !purseOf(currency) ? 0.2 : 0, { opacity: 0 })
        .call(() => copy.purse.destroy())
        .start();
    });
  }
}
