import { researchType } from '../data/technologies.ts';
import { talouColor, talouColor2 } from '../data/towers.ts';
import { Guide, PlayerInfo } from '../singletons.ts';
import { decodeNum } from './encoding.ts';
import type { StoneData } from './records.ts';
import { pvpXZ2 } from './values.ts';

/** Fragments for a new tower (grade 0) or the next grade; each one makes the next dearer. */
export function getSuiPianNeed(grade: number): number {
  const { createTime, lvUpTime } = PlayerInfo.boxData.talouData;
  return grade === 0 ? 200 + 100 * createTime : 100 + 50 * lvUpTime;
}

export function getTalouColor(value: number, range: readonly [number, number]): number;
export function getTalouColor(value: number, range: readonly [number, number], hex: true): string;
export function getTalouColor(value: number, [least, most]: readonly [number, number], hex?: true): number | string {
  const colours = hex ? talouColor2 : talouColor;
  return colours[Math.floor((4 * (value - least)) / (most - least))] ?? colours[3];
}

/** The rune tutorial gives the first step of the first rune away. */
const runeStep = (level: number, id: number): number =>
  Guide?.lesson === 'runes' && id === 0 && level === 0 ? 0 : level + 1;

export const getStoneCost = (level: number, id: number): number => 2 * runeStep(level, id);

export const getDiamondCost = (level: number, id: number): number => 400 * runeStep(level, id);

/** Levels of light cannons that have been bought, or given by the research lesson. */
export const lightLevels = (): number =>
  PlayerInfo.researchData.research1.reduce((sum, { lv }) => sum + decodeNum(lv), 0);

export const getStoneListByType = (type: number): StoneData['haveStone'] =>
  PlayerInfo.stoneData.haveStone.filter((rune) => rune.type === type);

const ARTIFACTS: Record<number, (level: number) => number> = {
  1: (level) => 55 - 0.5 * level,
  2: (level) => 0.5 * level,
  3: (level) => 50 * level,
  4: (level) => 0.2 * level,
  5: (level) => 0.01 * level,
};

export function getShenqiAttr(kind: number, level: number): number | undefined {
  const value = ARTIFACTS[kind];
  return value && pvpXZ2(value(level));
}

/** Cut to two decimals, as they are shown. */
export const technologyValue = (id: number, level: number): number =>
  Math.floor(level * Number(researchType[id].num) * 100) / 100;
