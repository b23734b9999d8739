import { researchType } from '../data/technologies.ts';
import { talouColor, talouColor2 } from '../data/towers.ts';
import { Guide, PlayerInfo } from '../singletons.ts';
import { decodeNum } from './encoding.ts';
import type { StoneData } from './records.ts';
import { pvpXZ2 } from './values.ts';

/** Returns the fragments needed for a new tower (grade 0) or for the next grade. The price rises with each purchase. */
export function getSuiPianNeed(grade: number): number {
  const { createTime, lvUpTime } = PlayerInfo.boxData.talouData;
  return grade === 0 ? 200 + 100 * createTime : 100 + 50 * lvUpTime;
}

/** Returns the colour of a value by the quarter of its range: green, blue, purple or orange. `hex` gives "#RRGGBB". */
export function getTalouColor(value: number, range: readonly [number, number]): number;
export function getTalouColor(value: number, range: readonly [number, number], hex: true): string;
export function getTalouColor(value: number, [least, most]: readonly [number, number], hex?: true): number | string {
  const colours = hex ? talouColor2 : talouColor;
  return colours[Math.floor((4 * (value - least)) / (most - least))] ?? colours[3];
}

/** Returns the price factor of a rune's next level. The rune tutorial makes the first level of the first rune free. */
const runeStep = (level: number, id: number): number =>
  Guide?.lesson === 'runes' && id === 0 && level === 0 ? 0 : level + 1;

export const getStoneCost = (level: number, id: number): number => 2 * runeStep(level, id);

export const getDiamondCost = (level: number, id: number): number => 400 * runeStep(level, id);

/** Returns the sum of the research levels of all light cannons. */
export const lightLevels = (): number =>
  PlayerInfo.researchData.research1.reduce((sum, { lv }) => sum + decodeNum(lv), 0);

export const getStoneListByType = (type: number): StoneData['haveStone'] =>
  PlayerInfo.stoneData.haveStone.filter((rune) => rune.type === type);

const ARTIFACTS: Record<number, (level: number) => number> = {
  1: (level) => 55 - 0.5 * level,
  2: (level) => 0.5 * level,
  3: (level) => 100 * level,
  4: (level) => 0.05 * level,
  5: (level) => 0.01 * level,
};

export function getShenqiAttr(kind: number, level: number): number | undefined {
  const value = ARTIFACTS[kind];
  return value && pvpXZ2(value(level));
}

/** Returns a technology's bonus, rounded down to two decimals as the screens show it. */
export const technologyValue = (id: number, level: number): number =>
  Math.floor(level * Number(researchType[id].num) * 100) / 100;
