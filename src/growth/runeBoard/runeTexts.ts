import { decodeNum } from '../../core/encoding.ts';
import { runeValue } from '../../core/runeValues.ts';
import { PlayerInfo } from '../../singletons.ts';
import { COLOUR } from '../../ui/style.ts';
import { canUpgrade, getStoneAttr, type Rune } from '../runes.ts';
import type { RuneLook } from './runeSlot.ts';

/** Returns a rune by id. It always exists, because the save is completed with all runes when the game starts. */
export const runeOf = (id: number): Rune => getStoneAttr(id)!;

export const levelText = (lv: number): string => `等级${lv + 1}`;

/** The UFO rune has two effects with the same value: the UFO comes n seconds earlier and brings n percent more. */
const UFO = 'UFO';
const UFO_REWARDS = '且奖励增加';

/** Returns the effect of a rune as rich text for parchment panels, with green values. */
export function effectText(rune: Rune, lv = rune.lv, separator = ''): string {
  const value = runeValue({ ...rune, lv });
  const highlight = (text: string) => `<color=${COLOUR.positive}><b>${text}</b></color>`;
  const secondEffect = rune.name === UFO ? `${UFO_REWARDS}${highlight(`${value}%`)}` : '';
  return `${rune.desc}${separator}${highlight(`${value}${rune.numType}`)}${secondEffect}`;
}

/** Returns the effect of a rune for a line of the drawer, with the value separately. */
export function buffText(rune: Rune): [text: string, value: string] {
  const value = runeValue(rune);
  if (rune.name === UFO) return [`${UFO}${rune.desc}${value}${rune.numType}${UFO_REWARDS}`, `${value}%`];
  return [rune.desc, `${value}${rune.numType}`];
}

export function runeLook(id: number): RuneLook {
  const rune = runeOf(id);
  return { kind: rune.type, code: id, level: rune.lv + 1, canUpgrade: canUpgrade(rune) };
}

export const ownedGems = (): number => decodeNum(PlayerInfo.userData.gem);

/** Returns a string that changes whenever the rune windows have to be updated. */
export const runeState = (): string => JSON.stringify([PlayerInfo.stoneData, PlayerInfo.userData.gem]);
