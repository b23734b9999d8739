import type { FlightOptions } from '../../contracts/battlePage.ts';
import { moneyChange } from '../../core/economy.ts';
import {
  type FixedGain,
  type Gain,
  isMatchFragment,
  isShownOnly,
  mergeGains,
  withFixedGold,
} from '../../core/gains.ts';
import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { PAGE } from '../../data/pages.ts';
import { after } from '../../engine/clock.ts';
import type { Node, Point } from '../../engine/node.ts';
import { bottom, GameAudio, game, Main, PlayerInfo } from '../../singletons.ts';
import { FlightTarget } from '../../ui/flightTarget.ts';
import { lookOf } from '../../ui/gainLook.ts';
import { type Currency, purseOf } from '../../ui/purse.ts';
import { FlyingPictures, PATHS, randomBetween } from './flyingPictures.ts';
import { PieceFlights } from './pieceFlights.ts';
import { PurseOverlay } from './purseOverlay.ts';

const FESTIVAL_GIFT = 'item/1030';

const GOLDEN = 0xffe682;
const CRYSTAL = 0x9fe8ff;

/** Offset of the number for diamonds, so that it appears to the right of their purse. */
const DIAMOND_NUMBER_OFFSET = { x: 155, y: 56 };

/** Position of the main button in popups, where rewards start by default. */
const POPUP_BUTTON: Point = { x: 0, y: -250 };

/** Target above the screen, for gains whose purse or bag isn't visible. */
const OFFSCREEN = new FlightTarget(() => ({ x: 200, y: Main.node.height / 2 + 50 }));

type Piece = Extract<Gain, { kind: 'cannon' | 'tower' }>;
const isPiece = (gain: Gain): gain is Piece => gain.kind === 'cannon' || gain.kind === 'tower';

/** Shows gains as flying pictures. The player already owns them, but the purses count them only on arrival. */
export class Rewards {
  /** Layer below the windows. */
  readonly #page: Node;
  readonly #bag: FlightTarget;
  readonly #pictures = new FlyingPictures();
  readonly #pieces = new PieceFlights();
  readonly #purses = new PurseOverlay();
  /** Amounts that are still flying, by currency. */
  readonly #flying: Record<Currency, BigNum[]> = { gold: [], diamond: [], gem: [] };

  constructor(page: Node, bag: FlightTarget) {
    this.#page = page;
    this.#bag = bag;
  }

  inFlight(currency: Currency): BigNum | undefined {
    const amounts = this.#flying[currency];
    return amounts.length > 0 ? amounts.reduce(NumMath.add) : undefined;
  }

  /** Hides an amount from the purses. Returns a function that shows it again. */
  #hideAmount(currency: Currency, num: number | BigNum): () => void {
    const amount = typeof num === 'number' ? { value: num, unit: 0 } : num;
    this.#flying[currency].push(amount);
    return () => {
      const amounts = this.#flying[currency];
      amounts.splice(amounts.indexOf(amount), 1);
      PlayerInfo.revision++;
    };
  }

  hideUntilLanded(gains: readonly Gain[]): () => void {
    const shows = withFixedGold(gains).flatMap((gain) => {
      const { kind, num } = gain;
      return kind === 'gold' || kind === 'diamond' || kind === 'gem' ? this.#hideAmount(kind, num) : [];
    });
    return () => {
      for (const show of shows) show();
    };
  }

  /** Shows the amount as a number that rises towards its purse. */
  #showAmount(text: string, { x, y }: Point, colour = GOLDEN, parent?: { node: Node }): void {
    game.showHitTip(
      `+${text}`,
      { x: x + randomBetween(20, 50), y: y - randomBetween(96, 104) },
      colour,
      false,
      true,
      parent,
    );
  }

  addMoney(amount: BigNum, from: Point): void {
    const purse = purseOf('gold');
    moneyChange(amount, true);
    if (!purse) return;
    const show = this.#hideAmount('gold', amount);
    this.#pictures.start(this.#page, {
      picture: 'icon/gold',
      count: 5,
      from,
      target: purse.target,
      path: PATHS.killGold,
      hidden: game.paoChanging,
      landed: () => {
        show();
        if (bottom.nowPage !== PAGE.battle) return;
        GameAudio?.playEff('killGold');
        this.#showAmount(NumMath.numToString(amount), purse.target.place());
      },
    });
  }

  /** Lets a festival gift fly into the bag, where it already is. */
  dropGift(from: Point): void {
    const flight = { picture: FESTIVAL_GIFT, count: 1, from, target: this.#bag, landed() {} };
    this.#pictures.start(this.#page, { ...flight, path: PATHS.drop, hidden: game.paoChanging });
  }

  /** Lets gains that were already granted fly to the place that holds them. */
  show(gains: readonly Gain[], { from = POPUP_BUTTON, shown, noMessage, landed }: FlightOptions = {}): void {
    const flying = gains.filter((gain) => !isShownOnly(gain));
    const things = mergeGains(flying.filter((gain) => !isPiece(gain)));
    if (things.length > 0) GameAudio?.playEff('coin');
    for (const gain of things) this.#fly(gain, from, shown);
    this.#pieces.start(flying.filter(isPiece), from, things.length > 0 ? 0.6 : 0, landed);
    if (!noMessage && things.some((gain) => gain.kind === 'item' && !isMatchFragment(gain.id)))
      after(0.5, () => tip('道具已放入背包'));
  }

  #fly(gain: Exclude<FixedGain, Piece>, from: Point, shown?: true): void {
    const currency = gain.kind === 'item' ? undefined : gain.kind;
    const bag = Main.hidden ? OFFSCREEN : this.#bag;
    const purse = currency && this.#purses.open(currency);
    const target = currency ? (purse?.purse.target ?? OFFSCREEN) : bag;
    const show = currency && !shown ? this.#hideAmount(currency, gain.num) : () => {};
    const { picture = '', count = '' } = lookOf(gain);
    this.#pictures.start(Main.flights, {
      picture,
      count: gain.kind === 'item' ? Math.max(1, Math.min(10, gain.num)) : 10,
      from,
      target,
      path: PATHS.reward,
      landed: () => {
        show();
        const colour = currency && currency !== 'gold' ? CRYSTAL : GOLDEN;
        const { x, y } = target.place();
        // Beside the purse, because the stage numbers are below it.
        const at =
          currency === 'diamond' ? { x: x + DIAMOND_NUMBER_OFFSET.x, y: y + DIAMOND_NUMBER_OFFSET.y } : { x, y };
        if (target !== OFFSCREEN) this.#showAmount(String(count), at, colour, { node: Main.flights });
        purse?.close();
      },
    });
  }
}
