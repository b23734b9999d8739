import type { ListedPiece } from '../../contracts/battlePage.ts';
import { random } from '../../core/chance.ts';
import { checkConnect } from '../../core/connection.ts';
import { type Cost, NOT_ENOUGH, spend } from '../../core/costs.ts';
import { getSuiPianNeed, getTalouColor } from '../../core/growth.ts';
import { percent } from '../../core/percent.ts';
import type { GridRecord, TowerRecord, TowerSkill } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { talouSkillConfig } from '../../data/towers.ts';
import { Global, Main, PlayerInfo } from '../../singletons.ts';
import { ownsPiece } from './forgePieces.ts';

/** Prices in diamonds: the first activation of a tower, and every further one, which draws kind and skills again. */
export const ACTIVATION_PRICE = 100;
export const REACTIVATION_PRICE = 200;
const KINDS = 4;

/** A tower has one main skill and up to three side skills. */
export type SkillRole = 'main' | 'side';

export const towerOf = ({ d }: GridRecord): TowerRecord => d as TowerRecord;

/** Returns whether the tower has a kind and skills. */
export const isActivated = (record: GridRecord): boolean => towerOf(record).t > 0;

/** Returns the lowest and highest value that the skill can have. */
const rangeOf = (skill: number, role: SkillRole) => talouSkillConfig[skill][role === 'main' ? 0 : 1];

/* Random draws */

/** Draws a value from the skill's range. With `premium`, the lowest third of the range is excluded. */
function drawValue(skill: number, role: SkillRole, premium: boolean): number {
  const [min, max] = rangeOf(skill, role);
  const excluded = premium ? (max - min) / 2.8 : 0;
  const drawn = random() * (max - min - excluded) + min + excluded + (premium ? 0.01 : 0);
  return Math.min(max, Math.round(10_000 * drawn) / 10_000);
}

/** Draws a skill. Main skills come from the three skills of the tower's kind, side skills from all twelve. */
export function drawSkill(kind: number, role: SkillRole, premium = false): TowerSkill {
  const skill = role === 'main' ? 3 * (kind - 1) + Math.floor(3 * random()) : Math.floor(12 * random());
  return [skill, drawValue(skill, role, premium)];
}

/** Rates a tower from 0 to 10000. Skills that affect only one class of cannons or monsters count half. */
export function towerScore({ lv, d }: Pick<GridRecord, 'lv' | 'd'>): number {
  const { z, f = [] } = d as TowerRecord;
  const pointsFor = (skill: number, points: number) => (skill % 3 === 0 ? points : points / 2);
  let score = z ? (pointsFor(z[0], 4000) * ((z[1] * lv) / Global.talouMaxLv)) / rangeOf(z[0], 'main')[1] : 0;
  for (const [skill, value] of f) score += (pointsFor(skill, 2000) * value) / rangeOf(skill, 'side')[1];
  return Math.floor(score);
}

/* Purchases */

/** Updates the score of a changed tower and saves it. */
function saveTower(record: GridRecord): void {
  towerOf(record).n = towerScore(record);
  PlayerInfo.saveUserData('boxData');
  Main.netSaveData(true);
}

/** Pays the price, or shows the message and returns false. */
function pay(cost: Cost, refusal: string): boolean {
  if (spend(cost)) return true;
  tip(refusal);
  return false;
}

const payFragments = (num: number): boolean => pay({ kind: 'item', id: ITEM.fragment, num }, '碎片不足！');

/** Builds a tower for fragments. It has no kind and no skills until it is activated. */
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

/** Draws the kind and the first skills of a tower. If the tower already has them, they are replaced. */
export function activate(piece: ListedPiece): boolean {
  const { record } = piece;
  const tower = towerOf(record);
  if (!ownsPiece(piece) || checkConnect()) return false;
  if (!pay({ kind: 'diamond', num: tower.t ? REACTIVATION_PRICE : ACTIVATION_PRICE }, NOT_ENOUGH.diamond)) return false;
  const previousKind = tower.t;
  tower.t = 1 + Math.floor(KINDS * random());
  tower.z = drawSkill(tower.t, 'main');
  tower.f = [drawSkill(tower.t, 'side')];
  saveTower(record);
  if (previousKind === tower.t) tip('激活出了同类型的塔楼');
  return true;
}

/** Upgrades a tower by one grade, which strengthens its main skill and adds a side skill. */
export function upgradeTower(piece: ListedPiece): boolean {
  const { record } = piece;
  const tower = towerOf(record);
  if (record.lv >= Global.talouMaxLv) {
    tip('该塔品阶已达到满级');
    return false;
  }
  if (!ownsPiece(piece) || checkConnect() || !payFragments(getSuiPianNeed(record.lv))) return false;
  PlayerInfo.boxData.talouData.lvUpTime++;
  record.lv++;
  tower.f ??= [];
  if (tower.f.length < record.lv) tower.f.push(drawSkill(tower.t, 'side'));
  saveTower(record);
  return true;
}

/* Re-rolling skills */

/** Position of a skill: 0 is the main skill, 1 to 3 are the side skills. */
export type SkillPlace = 0 | 1 | 2 | 3;

export const skillRoleAt = (place: SkillPlace): SkillRole => (place === 0 ? 'main' : 'side');

export const skillAt = (record: GridRecord, place: SkillPlace): TowerSkill | undefined =>
  place === 0 ? towerOf(record).z : towerOf(record).f?.[place - 1];

/** Replaces a skill with the re-rolled one. */
export function replaceSkill(piece: ListedPiece, place: SkillPlace, skill: TowerSkill): void {
  const { record } = piece;
  if (!skillAt(record, place) || !ownsPiece(piece)) return;
  const tower = towerOf(record);
  if (place === 0) tower.z = skill;
  else tower.f![place - 1] = skill;
  saveTower(record);
}

/* Texts and colours */

/** Returns the description of a skill with its value. The value of a main skill grows with the tower's grade. */
export function skillText([skill, value]: TowerSkill, role: SkillRole, grade: number): string {
  const effective = role === 'main' ? (value * grade) / Global.talouMaxLv : value;
  return `${talouSkillConfig[skill][2]}${skillShare(effective)}`;
}

/** Formats a value as percent, rounded down so that a skill never promises more than it gives. */
export const skillShare = (share: number): string => percent(share, 1, Math.floor);

export const skillColour = ([skill, value]: TowerSkill, role: SkillRole): string =>
  getTalouColor(value, rangeOf(skill, role) as [number, number], true);

export const scoreColour = (score = 0): string => getTalouColor(score, [0, 10_000], true);
