import { decodeNum } from '../../core/encoding.ts';
import { runeValue } from '../../core/runeValues.ts';
import { PlayerInfo } from '../../singletons.ts';
import { GOOD } from '../../ui/tones.ts';
import { canRise, getStoneAttr, type StoneInfo } from '../runes.ts';
import type { RuneLook } from './runeSlot.ts';

/** Every rune has its record and its row: the start sees to it. */
export const runeOf = (id: number): StoneInfo => getStoneAttr(id)!;

export const levelText = (lv: number): string => `等级${lv + 1}`;

/** The UFO brings more, too, by as many percent as it comes seconds earlier. */
const UFO = 'UFO';
const MORE = '且奖励增加';

/** What a rune does, in words for paper: its values are green. */
export function effectText(rune: StoneInfo, lv = rune.lv, gap = ''): string {
  const value = runeValue({ ...rune, lv });
  const good = (text: string) => `<color=${GOOD}><b>${text}</b></color>`;
  const more = rune.name === UFO ? `${MORE}${good(`${value}%`)}` : '';
  return `${rune.desc}${gap}${good(`${value}${rune.numType}`)}${more}`;
}

/** The same for a line of the drawer: words to the left, the value to the right. */
export function buffText(rune: StoneInfo): [text: string, value: string] {
  const value = runeValue(rune);
  if (rune.name === UFO) return [`${UFO}${rune.desc}${value}${rune.numType}${MORE}`, `${value}%`];
  return [rune.desc, `${value}${rune.numType}`];
}

export function runeLook(id: number): RuneLook {
  const rune = runeOf(id);
  return { kind: rune.type, code: id, level: rune.lv + 1, canRise: canRise(rune) };
}

export const ownedCrystals = (): number => decodeNum(PlayerInfo.userData.gem);

/** Runes change with their record, and what they can do next with the crystals. */
export const runeState = (): string => JSON.stringify([PlayerInfo.stoneData, PlayerInfo.userData.gem]);
