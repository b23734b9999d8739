import { after } from '../../engine/clock.ts';
import { tween } from '../../engine/tween.ts';
import { Main } from '../../singletons.ts';
import { type Currency, Purse, purseOf } from '../../ui/purse.ts';

/** So long one sees what it holds now. */
const STAYS = 0.8;

/** While a window dims the page, the purse that something flies to shines above it. */
export class Wallet {
  readonly #bright = new Map<Currency, { purse: Purse; flights: number }>();

  open(currency: Currency): Purse | undefined {
    const dimmed = purseOf(currency);
    const there = this.#bright.get(currency);
    if (there) {
      there.flights++;
      return there.purse;
    }
    // A window that fills the screen brings purses of its own.
    if (!dimmed || !Main.covered || Main.hidden) return dimmed;
    const purse = new Purse(currency);
    const { x, y } = dimmed.toWorld();
    purse.place(x, y);
    purse.opacity = 0;
    Main.flights.add(purse, 0);
    tween<Purse>(purse).to(0.15, { opacity: 255 }).start();
    this.#bright.set(currency, { purse, flights: 1 });
    return purse;
  }

  close(purse: Purse | undefined): void {
    const bright = purse && this.#bright.get(purse.currency);
    if (bright?.purse !== purse || !bright) return;
    after(STAYS, () => {
      if (--bright.flights > 0) return;
      this.#bright.delete(bright.purse.currency);
      tween<Purse>(bright.purse)
        .to(0.2, { opacity: 0 })
        .call(() => bright.purse.destroy())
        .start();
    });
  }
}
