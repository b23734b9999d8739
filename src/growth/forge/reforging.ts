import type { ListedPiece } from '../../contracts/battlePage.ts';
import { itemCount } from '../../core/bag.ts';
import { FIRST_STAR, isGod } from '../../core/cannonKinds.ts';
import { getChengPaoResult } from '../../core/cannonRules.ts';
import { pick } from '../../core/chance.ts';
import { checkConnect } from '../../core/connection.ts';
import { type Cost, canPay, spend } from '../../core/costs.ts';
import { increment } from '../../core/counters.ts';
import { addQuestNum } from '../../core/quests.ts';
import type { GridRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { starOdds } from '../../data/odds.ts';
import { game, Main, PlayerInfo } from '../../singletons.ts';
import { offerMissingItem, ownsPiece, starsOf } from './forgePieces.ts';

/** Price for gods and demons, in hammers. */
const GOD_PRICE = 32;

/** Returns the price of a reforge in hammers. Each star doubles it. */
export const reforgePrice = (record: GridRecord): number => (isGod(record.lv) ? GOD_PRICE : 2 ** (starsOf(record) - 1));

/** Draws a different cannon of the same class, with the published odds. Returns its level. */
function drawCannon(type: 1 | 2, lv: number): number {
  if (isGod(lv)) return getChengPaoResult(type, lv);
  return FIRST_STAR + pick(starOdds[type].map((weight, index) => (FIRST_STAR + index === lv ? 0 : weight)));
}

/**
 * Pays for a reforge and turns the cannon into another one. Stars, level and equipment stay. Returns false if the
 * reforge isn't possible.
 */
export function reforge(piece: ListedPiece): boolean {
  const { userData } = PlayerInfo;
  const { record } = piece;
  const type = piece.type as 1 | 2;
  const num = reforgePrice(record);
  const cost: Cost = { kind: 'item', id: ITEM.hammer, num };
  if (userData.xiPaoTime <= 0) tip('今日次数已用完');
  else if (!canPay(cost)) offerMissingItem(ITEM.hammer, num - itemCount(ITEM.hammer));
  else if (!checkConnect() && ownsPiece(piece)) {
    spend(cost);
    userData.xiPaoTime--;
    record.lv = drawCannon(type, record.lv);
    increment(userData.activity.changPao, 1, num);
    addQuestNum('changPao');
    addQuestNum('chuizi', num);
    PlayerInfo.saveUserData('userData');
    PlayerInfo.saveUserData('boxData');
    Main.netSaveData(true);
    game.checkIsNewPao(type, record.lv);
    return true;
  }
  return false;
}
