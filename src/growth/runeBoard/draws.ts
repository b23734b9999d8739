import { getBagItemById } from '../../core/bag.ts';
import { random } from '../../core/chance.ts';
import { type Cost, canPay, spend } from '../../core/costs.ts';
import { decodeNum } from '../../core/encoding.ts';
import { game, PlayerInfo } from '../../singletons.ts';
import { getStoneAttr } from '../runes.ts';

/** A chest with so many runes, and its price in crystals. */
export interface Offer {
  count: number;
  price: number;
}

export const OFFERS = [
  { count: 1, price: 300 },
  { count: 10, price: 2700 },
  { count: 50, price: 13500 },
  { count: 100, price: 27000 },
] as const satisfies Offer[];

const TICKET = 1007;

export const ticketsLeft = (): number => decodeNum(getBagItemById('items', TICKET)?.num);

/** Tickets pay where there are enough of them. */
export const costOf = ({ count, price }: Offer): Cost =>
  ticketsLeft() >= count ? { kind: 'item', id: TICKET, num: count } : { kind: 'gem', num: price };

export const canDraw = (): boolean => canPay(costOf(OFFERS[0]));

/** The crazy state of the battle page lets more runes into each chest. */
function runesIn(count: number): number {
  const crazy = game.getCreazyType();
  return count === 1 ? 1 + crazy : count + 2 * crazy * Math.floor(count / 10);
}

/** How many copies of each rune, in the order in which they came. */
export type Drawn = ReadonlyMap<number, number>;

/** All runes that can still rise are equally likely. Nothing when it can't be paid. */
export function buyRunes(offer: Offer): Drawn | undefined {
  if (!spend(costOf(offer))) return undefined;
  const open = PlayerInfo.stoneData.haveStone.filter(({ id, lv }) => lv + 1 < getStoneAttr(id)!.maxLv);
  const drawn = new Map<number, number>();
  for (let left = runesIn(offer.count); left > 0; left--) {
    const rune = open[Math.floor(random() * open.length)];
    rune.num++;
    drawn.set(rune.id, (drawn.get(rune.id) ?? 0) + 1);
  }
  PlayerInfo.saveUserData('stoneData');
  return drawn;
}
