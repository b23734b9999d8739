import type { StoneBuff } from '../contracts/global.ts';
import type { RuneRow } from '../contracts/services.ts';
import { type Cost, canPay, spend } from '../core/costs.ts';
import { getDiamondCost, getStoneCost } from '../core/growth.ts';
import { updateStoneBuffByName } from '../core/runeValues.ts';
import { bottom, boxsMap, composeBoxs, Global, Main, PlayerInfo } from '../singletons.ts';

/** A rune: the player's record combined with its row of the rune table. */
export interface Rune extends Pick<RuneRow, 'name' | 'desc' | 'num' | 'numType'> {
  id: number;
  /** Rune class: 0 battle, 1 idle, 2 salary. */
  type: number;
  /** Spare copies. */
  stoneNum: number;
  /** Level, from 0. Players see `lv + 1`. */
  lv: number;
  maxLv: number;
}

/** Maximum level of runes without a limit. */
const UNLIMITED_LEVEL = 99999;

/** Returns a rune by id, or undefined if there is none with this id. */
export function getStoneAttr(id: number): Rune | undefined {
  const rune = Main.getStoneById(id);
  const row = Main.getStoneAttrById(id);
  if (!rune || !row) return undefined;
  const { name, desc, num, numType, maxLv } = row;
  const { type, lv, num: stoneNum } = rune;
  return { id, name, desc, num, numType, type, stoneNum, lv, maxLv: Number(maxLv) || UNLIMITED_LEVEL };
}

/** Returns the runes on the board, row by row. Empty and locked slots are skipped: their codes match no rune. */
export const insertedRunes = (): Rune[] =>
  PlayerInfo.stoneData.stoneUsed.flat().flatMap((code) => getStoneAttr(code) ?? []);

/** Recalculates the bonuses of all runes on the board and applies them to the battle. */
export function updateInsertedStoneAttr(): void {
  const { stoneBuff } = Global;
  for (const buff of Object.keys(stoneBuff)) stoneBuff[buff as keyof StoneBuff] = 0;
  for (const rune of insertedRunes()) updateStoneBuffByName(rune, stoneBuff);
  Global.rainBowTime = 10 + stoneBuff.rainbowTime;
  Global.ufoTime = Global.oUfoTime - stoneBuff.ufoTime;

  boxsMap?.updateStoneOrResearchBuff();
  if (!composeBoxs) return;
  composeBoxs.restartFrameProgress();
  bottom.restartFrameProgress();
}

/* Levels */

/** Returns the price of the next level: spare copies of the rune, and gems. */
export const upgradeCost = ({ lv, id }: Rune): { copies: number; gems: Cost & { num: number } } => ({
  copies: getStoneCost(lv, id),
  gems: { kind: 'gem', num: getDiamondCost(lv, id) },
});

export const hasMaxLevel = ({ lv, maxLv }: Rune): boolean => lv + 1 >= maxLv;

export function canUpgrade(rune: Rune): boolean {
  const { copies, gems } = upgradeCost(rune);
  return !hasMaxLevel(rune) && rune.stoneNum >= copies && canPay(gems);
}

/** Buys the next level. Returns false if the player can't pay or the rune has its maximum level. */
export function upgradeRune(id: number): boolean {
  const rune = getStoneAttr(id);
  if (!rune || !canUpgrade(rune)) return false;
  const { copies, gems } = upgradeCost(rune);
  spend(gems);
  const record = Main.getStoneById(id)!;
  record.lv++;
  record.num -= copies;
  PlayerInfo.saveUserData('stoneData');
  updateInsertedStoneAttr();
  return true;
}
