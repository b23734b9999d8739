import type { TowerBuff } from '../contracts/global.ts';

/** Largest number of towers on the battlefield. */
export const talouMaxCount = 2;

/** Names by kind of tower. */
export const talouName = ['初始塔', '毒塔', '风塔', '火塔', '光塔'];

/** Colours of the four qualities, from common to rare. */
export const talouColor = [0x88ff67, 0x22caff, 0xcc8cff, 0xf68b03];
export const talouColor2 = ['#88FF67', '#22CAFF', '#CC8CFF', '#F68B03'];

type Range = readonly [least: number, most: number];
type Skill = readonly [main: Range, side: Range, desc: string];

const MAIN: Range = [0.1, 0.3];
const SIDE: Range = [0.01, 0.05];
const STRONG_MAIN: Range = [0.5, 2];
const STRONG_SIDE: Range = [0.05, 0.25];

/** Tower skills by number, each with the range of its value as a main skill and as a side skill. */
export const talouSkillConfig: readonly Skill[] = [
  [MAIN, SIDE, '全体怪物血量削弱'],
  [MAIN, SIDE, '小怪血量削弱'],
  [MAIN, SIDE, 'BOSS血量削弱'],
  [MAIN, SIDE, '全体炮台攻速增加'],
  [MAIN, SIDE, '光明、神炮攻速增加'],
  [MAIN, SIDE, '暗影、魔炮攻速增加'],
  [STRONG_MAIN, STRONG_SIDE, '全体炮台攻击增加'],
  [STRONG_MAIN, STRONG_SIDE, '光明、神炮攻击增加'],
  [STRONG_MAIN, STRONG_SIDE, '暗影、魔炮攻击增加'],
  [STRONG_MAIN, STRONG_SIDE, '全体炮台暴击伤害增加'],
  [STRONG_MAIN, STRONG_SIDE, '光明、神炮暴击伤害增加'],
  [STRONG_MAIN, STRONG_SIDE, '暗影、魔炮暴击伤害增加'],
];

/** Bonuses without any towers. */
export const noTowerBuff: Readonly<TowerBuff> = {
  bossHp: 0,
  guaiHp: 0,
  cannonGs: 0,
  magicGs: 0,
  cannonDa: 0,
  magicDa: 0,
  cannonBj: 0,
  magicBj: 0,
};
