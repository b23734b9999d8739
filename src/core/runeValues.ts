import type { StoneBuff } from '../contracts/global.ts';
import type { RuneRow } from '../contracts/services.ts';

/** The builds of other players carry their runes by name. */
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

/** A rune's row with the level that somebody has raised it to, shown plus 1. */
type RuneValue = Pick<RuneRow, 'num' | 'numType'> & { lv: number };

/** In percent or seconds, as the rune says. */
export const runeValue = ({ num, lv }: RuneValue): number => Math.floor(Number(num) * (1 + lv) * 100) / 100;

export function updateStoneBuffByName(rune: RuneValue & { name: string }, target: StoneBuff): void {
  const value = runeValue(rune) / (rune.numType === '%' ? 100 : 1);
  for (const buff of BUFFS[rune.name] ?? []) target[buff] += value;
}
