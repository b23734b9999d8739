import { after } from '../../engine/clock.ts';
import { tween } from '../../engine/tween.ts';
import { Main } from '../../singletons.ts';
import { type Currency, Purse, purseOf } from '../../ui/purse.ts';

/** So long one sees what it holds now. */
const STAYS = 0.8;

/** From the diamonds to where crystals show, on pages that have no purse for them. */
const BESIDE = 190;

/** The purse that something flies to shines above a window that dims the page, or comes where there is none. */
export class BrightPurses {
  readonly #lit = new Map<Currency, { purse: Purse; flights: number }>();

  /** The purse to fly to, until `close`. */
  open(currency: Currency): Purse | undefined {
    const dimmed = purseOf(currency);
    const there = this.#lit.get(currency);
    if (there) {
      there.flights++;
      return there.purse;
    }
    // A window that fills the screen brings purses of its own.
    if (dimmed && (!Main.covered || Main.hidden)) return dimmed;
    const beside = dimmed ?? purseOf('diamond');
    if (!beside) return undefined;
    const purse = new Purse(currency, true);
    const { x, y } = beside.toWorld();
    purse.place(dimmed ? x : x + BESIDE, y);
    purse.opacity = 0;
    Main.flights.add(purse, 0);
    tween<Purse>(purse).to(0.15, { opacity: 255 }).start();
    this.#lit.set(currency, { purse, flights: 1 });
    return purse;
  }

  close(currency: Currency): void {
    const lit = this.#lit.get(currency);
    if (!lit) return;
    after(STAYS, () => {
      if (--lit.flights > 0) return;
      this.#lit.delete(currency);
      // Nothing dims its copy any more: nobody sees it go.
      tween<Purse>(lit.purse)
        .to(Main.covered || !purseOf(currency) ? 0.2 : 0, { opacity: 0 })
        .call(() => lit.purse.destroy())
        .start();
    });
  }
}
