import type { ListedPiece } from '../../contracts/board.ts';
import { random } from '../../core/chance.ts';
import { checkConnect } from '../../core/connection.ts';
import { type Cost, spend, TOO_LITTLE } from '../../core/costs.ts';
import { getSuiPianNeed, getTalouColor } from '../../core/growth.ts';
import { percent } from '../../core/percent.ts';
import type { GridRecord, TowerRecord, TowerSkill } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { talouSkillConfig } from '../../data/towers.ts';
import { Global, Main, PlayerInfo } from '../../singletons.ts';
import { isListed } from './listed.ts';

/** In diamonds. */
export const ACTIVATION = 100;
export const REROLL = 200;
const KINDS = 4;

/** The main skill of a tower, or one beside it. */
export type Use = 'main' | 'side';

export const towerOf = ({ d }: GridRecord): TowerRecord => d as TowerRecord;

export const rangeOf = (skill: number, use: Use) => talouSkillConfig[skill][use === 'main' ? 0 : 1];

/* Draws */

/** Better dew never draws from the lowest third. */
function drawValue(skill: number, use: Use, premium: boolean): number {
  const [least, most] = rangeOf(skill, use);
  const lift = premium ? (most - least) / 2.8 : 0;
  const drawn = random() * (most - least - lift) + least + lift + (premium ? 0.01 : 0);
  return Math.min(most, Math.round(10_000 * drawn) / 10_000);
}

/** A main skill is one of the three of its tower's kind; at the side there may be any. */
export function drawSkill(kind: number, use: Use, premium = false): TowerSkill {
  const skill = use === 'main' ? 3 * (kind - 1) + Math.floor(3 * random()) : Math.floor(12 * random());
  return [skill, drawValue(skill, use, premium)];
}

/** Skills that act on both lines count twice. A tower with nothing but the best has 10000. */
export function towerScore({ lv, d }: Pick<GridRecord, 'lv' | 'd'>): number {
  const { z, f = [] } = d as TowerRecord;
  const worth = (full: number, skill: number) => (skill % 3 === 0 ? full : full / 2);
  let score = z ? (worth(4000, z[0]) * ((z[1] * lv) / Global.talouMaxLv)) / rangeOf(z[0], 'main')[1] : 0;
  for (const [skill, value] of f) score += (worth(2000, skill) * value) / rangeOf(skill, 'side')[1];
  return Math.floor(score);
}

/* What is paid for */

function keep(record: GridRecord): void {
  towerOf(record).n = towerScore(record);
  PlayerInfo.saveUserData('boxData');
  Main.netSaveData(true);
}

/** Says what is missing; otherwise it is paid. */
function pay(cost: Cost, missing: string): boolean {
  if (spend(cost)) return true;
  tip(missing);
  return false;
}

const payFragments = (num: number): boolean => pay({ kind: 'item', id: ITEM.fragment, num }, '碎片不足！');

export function buildTower(): ListedPiece | undefined {
  const { boxData, userData } = PlayerInfo;
  if (boxData.haveBoxType3.length >= userData.maxComposeNum) {
    tip('合成室已满，无法建造');
    return undefined;
  }
  if (!payFragments(getSuiPianNeed(0))) return undefined;
  boxData.talouData.createTime++;
  const record: GridRecord = { lv: 1, d: { t: 0 } };
  boxData.haveBoxType3.push(record);
  PlayerInfo.saveUserData('boxData');
  Main.netSaveData(true);
  return { type: 3, record };
}

/** Gives a tower its kind and first skills, or others in their place. */
export function activate(piece: ListedPiece): boolean {
  const { record } = piece;
  const tower = towerOf(record);
  if (!isListed(piece) || checkConnect()) return false;
  if (!pay({ kind: 'diamond', num: tower.t ? REROLL : ACTIVATION }, TOO_LITTLE.diamond)) return false;
  const before = tower.t;
  tower.t = 1 + Math.floor(KINDS * random());
  tower.z = drawSkill(tower.t, 'main');
  tower.f = [drawSkill(tower.t, 'side')];
  keep(record);
  if (before === tower.t) tip('激活出了同类型的塔楼');
  return true;
}

/** Each grade makes the main skill stronger and adds one at the side. */
export function gradeUp(piece: ListedPiece): boolean {
  const { record } = piece;
  const tower = towerOf(record);
  if (record.lv >= Global.talouMaxLv) {
    tip('该塔品阶已达到满级');
    return false;
  }
  if (!isListed(piece) || checkConnect() || !payFragments(getSuiPianNeed(record.lv))) return false;
  PlayerInfo.boxData.talouData.lvUpTime++;
  record.lv++;
  tower.f ??= [];
  if (tower.f.length < record.lv) tower.f.push(drawSkill(tower.t, 'side'));
  keep(record);
  return true;
}

/* Washing */

/** 0 is the main skill, 1 to 3 are those at the side. */
export type SkillPlace = 0 | 1 | 2 | 3;

export const useOf = (place: SkillPlace): Use => (place === 0 ? 'main' : 'side');

export const skillAt = (record: GridRecord, place: SkillPlace): TowerSkill | undefined =>
  place === 0 ? towerOf(record).z : towerOf(record).f?.[place - 1];

/** A washed skill takes the old one's place. */
export function replaceSkill(piece: ListedPiece, place: SkillPlace, skill: TowerSkill): void {
  const { record } = piece;
  if (!skillAt(record, place) || !isListed(piece)) return;
  const tower = towerOf(record);
  if (place === 0) tower.z = skill;
  else tower.f![place - 1] = skill;
  keep(record);
}

/* Words */

/** What a skill does, with its value; the main one grows with the grade. */
export function skillText([skill, value]: TowerSkill, use: Use, grade: number): string {
  const now = use === 'main' ? (value * grade) / Global.talouMaxLv : value;
  return `${talouSkillConfig[skill][2]}${skillShare(now)}`;
}

/** Cut off: a skill never promises more than it does. */
export const skillShare = (share: number): string => percent(share, 1, Math.floor);

export const skillColour = ([skill, value]: TowerSkill, use: Use): string =>
  getTalouColor(value, rangeOf(skill, use) as [number, number], true);

export const scoreColour = (score = 0): string => getTalouColor(score, [0, 10_000], true);
