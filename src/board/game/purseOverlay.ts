import { after } from '../../engine/clock.ts';
import { tween } from '../../engine/tween.ts';
import { Main } from '../../singletons.ts';
import { type Currency, Purse, purseOf } from '../../ui/purse.ts';

/** How long a purse stays visible after the last gain has arrived, in seconds. */
const VISIBLE_TIME = 0.8;

/** Distance between the diamond purse and a purse for crystals, on pages that have none. */
const CRYSTAL_OFFSET = 190;

/**
 * Shows a bright copy of a purse above a window that dims the page, so that gains can fly to it. On pages without such
 * a purse, it adds one.
 */
export class PurseOverlay {
  readonly #copies = new Map<Currency, { purse: Purse; flights: number }>();

  /** Returns the purse to which a gain flies. Call `close` when it has arrived. */
  open(currency: Currency): Purse | undefined {
    const dimmed = purseOf(currency);
    const there = this.#copies.get(currency);
    if (there) {
      there.flights++;
      return there.purse;
    }
    // The page isn't dimmed, or a window fills the screen and has its own purses.
    if (dimmed && (!Main.covered || Main.hidden)) return dimmed;
    const beside = dimmed ?? purseOf('diamond');
    if (!beside) return undefined;
    const purse = new Purse(currency, true);
    const { x, y } = beside.toWorld();
    purse.place(dimmed ? x : x + CRYSTAL_OFFSET, y);
    purse.opacity = 0;
    Main.flights.add(purse, 0);
    tween<Purse>(purse).to(0.15, { opacity: 255 }).start();
    this.#copies.set(currency, { purse, flights: 1 });
    return purse;
  }

  close(currency: Currency): void {
    const lit = this.#copies.get(currency);
    if (!lit) return;
    after(VISIBLE_TIME, () => {
      if (--lit.flights > 0) return;
      this.#copies.delete(currency);
      // If the original purse isn't dimmed any more, remove the copy at once: they look the same.
      tween<Purse>(lit.purse)
        .to(Main.covered || !purseOf(currency) ? 0.2 : 0, { opacity: 0 })
        .call(() => lit.purse.destroy())
        .start();
    });
  }
}
