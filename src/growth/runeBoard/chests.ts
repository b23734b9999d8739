import { itemCount } from '../../core/bag.ts';
import { random } from '../../core/chance.ts';
import { type Cost, canPay, spend } from '../../core/costs.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Guide, game, Main, PlayerInfo } from '../../singletons.ts';
import { getStoneAttr } from '../runes.ts';

/** A chest with `count` runes. The price is in gems. */
interface Chest {
  count: number;
  price: number;
}

export const CHESTS = [
  { count: 1, price: 300 },
  { count: 10, price: 2700 },
  { count: 50, price: 13500 },
  { count: 100, price: 27000 },
] as const satisfies Chest[];

/** Id of the rune that the tutorial gives for free. */
const TUTORIAL_RUNE = 0;
/** Whether this is the free draw of the tutorial. */
const isTutorialDraw = (count: number): boolean => count === 1 && Guide?.lesson === 'runes';

/** Returns the price of a chest: tickets if the player has enough of them, otherwise gems. */
export function chestCost({ count, price }: Chest): Cost {
  if (isTutorialDraw(count)) return { kind: 'gem', num: 0 };
  if (itemCount(ITEM.runeTicket) >= count) return { kind: 'item', id: ITEM.runeTicket, num: count };
  return { kind: 'gem', num: price };
}

export const canBuyRune = (): boolean => canPay(chestCost(CHESTS[0]));

/** Returns how many runes a chest for `count` runes contains. The crazy states add some. */
function runesIn(count: number): number {
  if (isTutorialDraw(count)) return 1;
  const crazy = game.getCreazyType();
  return count === 1 ? 1 + crazy : count + 2 * crazy * Math.floor(count / 10);
}

/** Draws runes, adds them to the save and returns their ids. All runes below their maximum level are equally likely. */
export function drawRunes(count: number): number[] {
  const isTutorial = isTutorialDraw(count);
  const candidates = PlayerInfo.stoneData.haveStone.filter(({ id, lv }) =>
    isTutorial ? id === TUTORIAL_RUNE : lv + 1 < getStoneAttr(id)!.maxLv,
  );
  const drawn = Array.from({ length: count }, () => {
    const rune = candidates[Math.floor(random() * candidates.length)];
    rune.num++;
    return rune.id;
  });
  PlayerInfo.saveUserData('stoneData');
  return drawn;
}

/** Buys a chest and returns the ids of its runes, or undefined if the player can't pay. */
export function buyRunes(chest: Chest): number[] | undefined {
  if (!spend(chestCost(chest))) return undefined;
  if (chest.count > 1) Main.netSaveData(true);
  return drawRunes(runesIn(chest.count));
}
