import { decodeNum } from '../core/encoding.ts';
import { NumMath } from '../core/numMath.ts';
import { game, PlayerInfo } from '../singletons.ts';
import { Counter } from './counter.ts';
import { COLOUR } from './style.ts';
import { Target } from './target.ts';
import { watchRecords } from './watchRecords.ts';

export type Currency = 'gold' | 'diamond' | 'gem';

const LOOKS = {
  gold: { colour: COLOUR.gold, width: 200 },
  diamond: { colour: COLOUR.diamond, width: 176 },
  gem: { colour: COLOUR.diamond, width: 176 },
} as const;

/** Visible purses, in the order in which they appeared. */
const lit: Purse[] = [];

function owned(currency: Currency): string {
  const { money, diamond, gem } = PlayerInfo.userData;
  const flying = game?.inFlight(currency);
  const amount = currency === 'gold' ? money : decodeNum(currency === 'diamond' ? diamond : gem);
  return NumMath.numToString(flying ? NumMath.minuse(amount, flying) : amount);
}

/** Shows how much the player owns of a currency, without what is still flying to this counter. It updates itself. */
export class Purse extends Counter {
  readonly currency: Currency;
  readonly target = new Target(() => this.icon.toWorld(), this.icon);

  readonly #passing: boolean;

  /** A `passing` purse is only visible for a moment: `purseOf` ignores it. */
  constructor(currency: Currency, passing = false) {
    super(`icon/${currency}`, LOOKS[currency].colour, LOOKS[currency].width);
    this.currency = currency;
    this.#passing = passing;
    watchRecords(
      this,
      () => owned(currency),
      (text) => {
        this.text = text;
      },
    );
  }

  protected override awakened(live: boolean): void {
    const at = lit.indexOf(this);
    if (at >= 0) lit.splice(at, 1);
    if (live && !this.#passing) lit.push(this);
  }
}

/** Returns the visible purse that appeared last, which is on top of the others. */
export const purseOf = (currency: Currency): Purse | undefined => lit.findLast((purse) => purse.currency === currency);
