import { held } from '../../core/bag.ts';
import { random } from '../../core/chance.ts';
import { type Cost, canPay, spend } from '../../core/costs.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Guide, game, Main, PlayerInfo } from '../../singletons.ts';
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

/** The first rune is given away: one that every player can use. */
const FIRST = 0;
const isFirst = (count: number): boolean => count === 1 && Guide?.lesson === 'runes';

/** Tickets pay where there are enough of them. */
export const costOf = ({ count, price }: Offer): Cost =>
  isFirst(count)
    ? { kind: 'gem', num: 0 }
    : held(ITEM.runeTicket) >= count
      ? { kind: 'item', id: ITEM.runeTicket, num: count }
      : { kind: 'gem', num: price };

export const canDraw = (): boolean => canPay(costOf(OFFERS[0]));

/** The crazy state of the battle page lets more runes into each chest. */
function runesIn(count: number): number {
  if (isFirst(count)) return 1;
  const crazy = game.getCreazyType();
  return count === 1 ? 1 + crazy : count + 2 * crazy * Math.floor(count / 10);
}

/** Gives so many runes and tells which, in their order. All that can still rise are equally likely. */
export function drawRunes(count: number): number[] {
  const given = isFirst(count);
  const open = PlayerInfo.stoneData.haveStone.filter(({ id, lv }) =>
    given ? id === FIRST : lv + 1 < getStoneAttr(id)!.maxLv,
  );
  const drawn = Array.from({ length: count }, () => {
    const rune = open[Math.floor(random() * open.length)];
    rune.num++;
    return rune.id;
  });
  PlayerInfo.saveUserData('stoneData');
  return drawn;
}

/** The runes of a chest; nothing when it can't be paid. */
export function buyRunes(offer: Offer): number[] | undefined {
  if (!spend(costOf(offer))) return undefined;
  if (offer.count > 1) Main.netSaveData(true);
  return drawRunes(runesIn(offer.count));
}
