import { spend } from '../../core/costs.ts';
import { encodeNum, ONE } from '../../core/encoding.ts';
import { idOf, isGod } from '../../core/kinds.ts';
import { NumMath } from '../../core/numMath.ts';
import { addQuestNum } from '../../core/quests.ts';
import type { BigNum, StarCannonRecord } from '../../core/records.ts';
import { boxsMap, Main, PlayerInfo } from '../../singletons.ts';
import { strengthenField } from '../research/field.ts';
import { keepCannon, present, refuse, type StarCannon } from './owned.ts';

/** Each level costs so much more than the one before. */
const COST_GROWTH = 1.084;

/** By stars, from one on; the last star knows no end. */
const CAPS = [100, 200, 300, 400, 500, 1000, 1500, 2000, 3000, 5000, 8000, 16000];

/** The level that a cannon can reach with so many stars. */
export const capOf = (lv: number, star: number): number => (isGod(lv) ? undefined : CAPS[star - 1]) ?? Infinity;

const firstPrice = ({ type, lv }: StarCannon): number => Number(Main.getAttrById(idOf(type, lv))!.Gold);

export const priceOf = (cannon: StarCannon): BigNum =>
  NumMath.multi(NumMath.pow(COST_GROWTH, cannon.strength - 1), firstPrice(cannon));

/** All gold that its levels have cost. */
export const spentOn = (cannon: StarCannon): BigNum =>
  NumMath.multi(
    NumMath.minuse(NumMath.pow(COST_GROWTH, cannon.strength - 1), 1),
    firstPrice(cannon) / (COST_GROWTH - 1),
  );

/** Buys a level. */
export function raiseLevel(detail: StarCannonRecord): boolean {
  const cannon = present(detail);
  if (!cannon) return false;
  const { type, lv, star, strength } = cannon;
  const cap = capOf(lv, star);
  if (strength >= cap) return refuse(`${star}星炮上限等级为${cap}级，无法升级`);
  if (!spend({ kind: 'gold', num: priceOf(cannon) })) return refuse('金币不足!');
  detail.l = encodeNum(strength + 1);
  PlayerInfo.saveUserData('boxData');
  addQuestNum('lvUpPao');
  strengthenField(idOf(type, lv));
  return true;
}

/** Back to the first level, and all gold with it. */
export function resetLevel(detail: StarCannonRecord): boolean {
  const cannon = present(detail);
  if (!cannon || cannon.strength <= 1) return false;
  const num = spentOn(cannon);
  detail.l = ONE;
  keepCannon(detail);
  Main.doGiftItem([{ kind: 'gold', num }], { title: '重置成功' });
  return true;
}

const leap = (level: number): number => 1 + Main.getPaoLvDamage(level) / 100;

/** What the battle says of it. There a leap of levels comes a level early. */
export function statsOf({ type, lv, d, strength }: StarCannon) {
  const stats = boxsMap.getPaoStats({ type, lv, d });
  return { ...stats, damage: NumMath.multi(stats.damage, leap(strength) / leap(strength + 1)) };
}
