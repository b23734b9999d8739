import { decodeNum } from '../core/encoding.ts';
import { NumMath } from '../core/numMath.ts';
import { game, PlayerInfo } from '../singletons.ts';
import { Counter } from './counter.ts';
import { FlightTarget } from './flightTarget.ts';
import { COLOUR } from './style.ts';
import { watchRecords } from './watchRecords.ts';

export type Currency = 'gold' | 'diamond' | 'gem';

const COUNTERS = {
  gold: { colour: COLOUR.gold, width: 200 },
  diamond: { colour: COLOUR.diamond, width: 176 },
  gem: { colour: COLOUR.diamond, width: 176 },
} as const;

/** Visible purses, in the order in which they appeared. */
const visiblePurses: Purse[] = [];

function owned(currency: Currency): string {
  const { money, diamond, gem } = PlayerInfo.userData;
  const flying = game?.inFlight(currency);
  const amount = currency === 'gold' ? money : decodeNum(currency === 'diamond' ? diamond : gem);
  return NumMath.numToString(flying ? NumMath.minuse(amount, flying) : amount);
}

/** Shows how much the player owns of a currency, without what is still flying to this counter. It updates itself. */
export class Purse extends Counter {
  readonly currency: Currency;
  readonly target = new FlightTarget(() => this.icon.toWorld(), this.icon);

  readonly #temporary: boolean;

  /** `purseOf` ignores a `temporary` purse, which is only visible for a moment. */
  constructor(currency: Currency, temporary = false) {
    super(`icon/${currency}`, COUNTERS[currency].colour, COUNTERS[currency].width);
    this.currency = currency;
    this.#temporary = temporary;
    watchRecords(
      this,
      () => owned(currency),
      (text) => {
        this.text = text;
      },
    );
  }

  protected override liveChanged(live: boolean): void {
    const index = visiblePurses.indexOf(this);
    if (index >= 0) visiblePurses.splice(index, 1);
    if (live && !this.#temporary) visiblePurses.push(this);
  }
}

/** Returns the visible purse that appeared last, which is on top of the others. */
export const purseOf = (currency: Currency): Purse | undefined =>
  visiblePurses.findLast((purse) => purse.currency === currency);
