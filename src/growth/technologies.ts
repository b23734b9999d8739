import type { ResearchBuff } from '../contracts/global.ts';
import { NOT_ENOUGH, spend } from '../core/costs.ts';
import { decodeNum, encodeNum } from '../core/encoding.ts';
import { technologyValue } from '../core/growth.ts';
import { researchType } from '../data/technologies.ts';
import { bottom, composeBoxs, Global, PlayerInfo } from '../singletons.ts';
import { refuse } from './refuse.ts';
import { refreshFieldCannons } from './research/refreshFieldCannons.ts';

/** The bonus that each technology increases, by technology id. */
const BUFFS: readonly (keyof ResearchBuff)[] = [
  'autoComposeTime',
  'composeNum',
  'addNum',
  'addResumeSpeed',
  'addLv2',
  'addLv3',
  'addLv4',
  'addLv5',
  'cannonDamage',
  'magicDamage',
  'equipMaxNum',
];

/** Technologies that stay locked until the previous one reaches `CHAIN_LEVEL`. */
const CHAINED = [5, 6, 7];
const CHAIN_LEVEL = 10;

const levelOf = (id: number): number => decodeNum(PlayerInfo.researchData.research4[id]);

export function updateTechnologyById(id: number): void {
  const buff = BUFFS[id];
  if (buff) Global.researchBuff[buff] = technologyValue(id, levelOf(id));
}

/** Recalculates the bonuses of all technologies and applies them to the limits and timers that depend on them. */
export function updateTechnologyAttr(): void {
  for (const id of BUFFS.keys()) updateTechnologyById(id);
  const { composeNum, addNum, addResumeSpeed, equipMaxNum } = Global.researchBuff;
  PlayerInfo.userData.maxComposeNum = Global.initialMaxComposeNum + composeNum;
  Global.addBoxMaxNum = Global.initialAddBoxMaxNum + addNum;
  Global.addBoxDisCd = Global.oAddBoxDisCd - addResumeSpeed;
  Global.equipNum = Global.equipBaseNum + equipMaxNum;
  // The battle page doesn't exist yet while the game starts.
  bottom?.setAddCd();
  bottom?.setAddNum();
  composeBoxs?.updateSwitchLb();
}

/** Returns the current state of a technology. `cost` is the price of the next level in diamonds. */
export function technologyOf(id: number) {
  const { cost, maxLv } = researchType[id];
  const level = levelOf(id);
  return {
    level,
    cost: Number(cost) * (level + 1),
    isMaxLevel: level >= Number(maxLv),
    locked: CHAINED.includes(id) && levelOf(id - 1) < CHAIN_LEVEL,
  };
}

/** Buys the next level. Otherwise shows the reason and returns false. */
export function upgradeTechnology(id: number): boolean {
  const { level, cost, isMaxLevel, locked } = technologyOf(id);
  if (isMaxLevel) return refuse('等级已满!');
  if (locked) return refuse(`需要上一项科技达到${CHAIN_LEVEL}级`);
  if (!spend({ kind: 'diamond', num: cost })) return refuse(NOT_ENOUGH.diamond);
  PlayerInfo.researchData.research4[id] = encodeNum(level + 1);
  updateTechnologyAttr();
  if (BUFFS[id] === 'cannonDamage' || BUFFS[id] === 'magicDamage') refreshFieldCannons();
  PlayerInfo.saveUserData('researchData');
  PlayerInfo.saveUserData('userData');
  return true;
}
