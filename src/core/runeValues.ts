import type { StoneBuff } from '../contracts/global.ts';
import type { RuneRow } from '../contracts/services.ts';

/** Bonuses that each rune adds to, by its name: the profiles of other players only contain names. */
const BUFFS: Readonly<Record<string, readonly (keyof StoneBuff)[]>> = {
  鼓舞: ['cannonCritical', 'magicCritical'],
  振奋: ['cannonCritical'],
  入魔: ['magicCritical'],
  动员: ['cannonDamage', 'magicDamage'],
  力量: ['cannonDamage'],
  复仇: ['magicDamage'],
  敏捷: ['cannonInterval', 'magicInterval'],
  愤怒: ['cannonCritRate', 'magicCritRate'],
  宝石收藏家: ['searchDiamond'],
  金币收藏家: ['searchGold'],
  水晶收藏家: ['searchCrystal'],
  金币机器人: ['offLineMoney'],
  掠夺: ['goldDrop'],
  彩虹: ['rainbowTime'],
  放置合成: ['composeTime'],
  放置打造: ['enlistTime'],
  UFO: ['ufoTime'],
};

/** A rune with its level, which counts from 0 and is displayed plus 1. */
type RuneValue = Pick<RuneRow, 'num' | 'numType'> & { lv: number };

/** Returns a rune's bonus in percent or seconds, depending on its `numType`. */
export const runeValue = ({ num, lv }: RuneValue): number => Math.floor(Number(num) * (1 + lv) * 100) / 100;

/** Adds a rune's bonus to `target`. */
export function updateStoneBuffByName(rune: RuneValue & { name: string }, target: StoneBuff): void {
  const value = runeValue(rune) / (rune.numType === '%' ? 100 : 1);
  for (const buff of BUFFS[rune.name] ?? []) target[buff] += value;
}
