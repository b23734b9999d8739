import { spend } from '../../core/costs.ts';
import { encodeNum } from '../../core/encoding.ts';
import { lightLevels } from '../../core/growth.ts';
import { kindOf } from '../../core/kinds.ts';
import { NumMath } from '../../core/numMath.ts';
import { addQuestNum } from '../../core/quests.ts';
import type { BigNum } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { boxsMap, GameAudio, Guide, Main, PlayerInfo } from '../../singletons.ts';
import { type Medal, medalOf, updateMedal } from '../medals.ts';
import { strengthenField } from './field.ts';

/** Each level costs so much more than the one before. */
const COST_GROWTH = 1.084;
/** And each is so much stronger. */
const DAMAGE_GROWTH = 1.07;
const MILESTONE = 50;
/** The lesson asks for so many levels, and gives them away. */
const GIVEN = 3;

/** Counted from 0; players see one more. */
export function levelOf(id: number): number {
  const { type, lv } = kindOf(id);
  return Main.getResearchLvById(type, lv);
}

/** Gold for so many levels of an ordinary cannon. */
export function priceOf(id: number, levels = 1): BigNum {
  if (Guide?.lesson === 'research' && lightLevels() + levels <= GIVEN) return { value: 0, unit: 0 };
  const next = NumMath.multi(NumMath.pow(COST_GROWTH, levelOf(id)), Number(Main.getAttrById(id)!.Gold));
  if (levels === 1) return next;
  const growth = NumMath.minuse(NumMath.pow(COST_GROWTH, levels), 1);
  return NumMath.multi(NumMath.bigNumMulti(next, growth), 1 / (COST_GROWTH - 1));
}

/** The last leap of a level, as it is shown, and the next one with its damage in percent. */
export function milestonesOf(level: number) {
  const last = MILESTONE * Math.floor((level + 1) / MILESTONE);
  const next = last + MILESTONE;
  return { last, next, damage: Main.getPaoLvDamage(next - 1) };
}

/** What the battle says of a kind. There a leap comes a level early; here it comes with the number that is promised. */
export function statsOf(id: number) {
  const stats = boxsMap.getPaoStats({ ...kindOf(id), d: undefined });
  const level = levelOf(id);
  const leap = (1 + Main.getPaoLvDamage(level + 1) / 100) / (1 + Main.getPaoLvDamage(level) / 100);
  return {
    ...stats,
    damage: NumMath.multi(stats.damage, 1 / leap),
    /** What the next level adds, in percent. */
    gain: Math.round(100 * (DAMAGE_GROWTH * leap - 1)),
    leaps: leap > 1,
  };
}

export type KindStats = ReturnType<typeof statsOf>;

function setLevel(id: number, level: number): void {
  const kind = PlayerInfo.researchData[`research${kindOf(id).type}`].find((one) => one.id === id)!;
  kind.lv = encodeNum(level);
}

function pay(num: BigNum): boolean {
  if (spend({ kind: 'gold', num })) return true;
  GameAudio?.playEff('refused');
  tip('金币不足!');
  return false;
}

/** Buys a level. */
export function raiseKind(id: number): boolean {
  if (!pay(priceOf(id))) return false;
  setLevel(id, levelOf(id) + 1);
  addQuestNum('lvUpPao');
  updateMedal(kindOf(id).type);
  strengthenField(id);
  PlayerInfo.saveUserData('researchData');
  return true;
}

/** Gold for all levels that the kinds lack for a medal's next one. */
export const medalPrice = ({ kinds, need }: Medal): BigNum =>
  kinds
    .filter(({ level }) => level < need)
    .reduce((sum, { id, level }) => NumMath.add(sum, priceOf(id, need - level)), { value: 0, unit: 0 });

/** Buys all these levels at once. */
export function raiseMedal(type: 1 | 2): boolean {
  const medal = medalOf(type);
  if (!pay(medalPrice(medal))) return false;
  for (const { id, level } of medal.kinds) {
    if (level >= medal.need) continue;
    setLevel(id, medal.need - 1);
    addQuestNum('lvUpPao', medal.need - level);
    strengthenField(id);
  }
  updateMedal(type);
  PlayerInfo.saveUserData('researchData');
  return true;
}
