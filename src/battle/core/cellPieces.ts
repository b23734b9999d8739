import type { FieldPiece } from '../../contracts/battlePage.ts';
import { cannonId, isGod, isStar, starDetail } from '../../core/cannonKinds.ts';
import { decodeNum } from '../../core/encoding.ts';
import type { PetRecord } from '../../core/records.ts';
import { cannonSkills } from './cannonSkills.ts';
import { type CannonStats, cannonStats, challengeStats, talentOf } from './cannonStats.ts';
import { DEATH_BREATH, MERGE_TIME } from './constants.ts';
import { endRecoil, stepCannon } from './firing.ts';
import { godSkills } from './godSkills.ts';
import { createGun, isCannon, NO_SKILL, type Skill } from './gun.ts';
import { removeLaser } from './laser.ts';
import type { Battle, MapCell } from './model.ts';
import { refreshOrbs, removeOrbs, setOrbs } from './orbs.ts';

/**
 * Places pieces on cells and runs their cannons. After a god or demon was placed or removed, its buffs have to be
 * updated with `updateGodBuffs` (fieldPieces.ts).
 */

/** Skills by number. Cannons whose skill isn't in this list fire plain bullets. */
const SKILLS: Readonly<Record<number, Skill>> = { ...cannonSkills, ...godSkills };

/** Highest level of a tower. */
const MAX_TOWER_LEVEL = 3;
/** Id of the cannon that raises the maximum number of `greatPoison` stacks. */
const PLAGUE_CANNON = 217;
/** Damage factor for all cannons of a type while cannon 134 (light) or 234 (shadow) is on the field. */
const GOD_FACTOR = 100;

/** Returns the stars of a cannon. In the Fun Challenge every star cannon has one. */
function starsOf({ fight }: Battle, { lv, d }: Pick<FieldPiece, 'lv' | 'd'>): number {
  return fight?.levelsOnly ? Number(isStar(lv)) : decodeNum(starDetail(d)?.star);
}

/** Cancels the current shot of the cell's cannon and clears its target. */
function disarm(battle: Battle, cell: MapCell): void {
  if (!isCannon(cell)) return;
  removeLaser(battle, cell);
  endRecoil(cell);
  cell.target = undefined;
  cell.gun.time = 0;
}

function setPiece(battle: Battle, cell: MapCell, piece: FieldPiece): void {
  const { type, lv, d } = piece;
  const isPao = type !== 3;
  const record = isPao ? starDetail(d) : undefined;
  cell.type = type;
  cell.lv = isPao ? lv : Math.min(lv, MAX_TOWER_LEVEL);
  cell.d = d;
  cell.isPao = isPao;
  cell.isTalou = !isPao;
  cell.id = isPao ? cannonId(type, lv) : 0;
  cell.star = isPao ? starsOf(battle, piece) : 0;
  cell.talent = isPao && isGod(lv) ? talentOf(record) : 0;
  cell.gun = isPao ? createGun(cell.star) : undefined;
  cell.aim = 0;
  cell.holdTime = 0;
  if (cell.id === PLAGUE_CANNON) battle.greatPoisonLimit = Math.max(battle.greatPoisonLimit, 2 * cell.star - 5);
}

/**
 * Places a piece on a cell and replaces what was there, but doesn't update the buffs of gods and demons. Returns false,
 * without a change, if there is no such piece.
 */
export function placePiece(battle: Battle, cell: MapCell, piece: FieldPiece): boolean {
  const { type, lv } = piece;
  if (!(lv > 0) || (type !== 3 && !battle.env.getAttrById(cannonId(type, lv)))) return false;
  clearPiece(battle, cell);
  setPiece(battle, cell, piece);
  refreshCannon(battle, cell);
  return true;
}

/** Removes the piece from a cell, but doesn't update the buffs of gods and demons. */
export function clearPiece(battle: Battle, cell: MapCell): void {
  disarm(battle, cell);
  removeOrbs(battle, cell);
  cell.type = -1;
  cell.lv = -1;
  cell.id = 0;
  cell.d = undefined;
  cell.star = 0;
  cell.talent = 0;
  cell.isPao = false;
  cell.isTalou = false;
  cell.damage = undefined;
  cell.baseDamage = undefined;
  cell.skill = 0;
  cell.moving = false;
  cell.merging = 0;
  cell.aim = 0;
  cell.holdTime = 0;
}

/**
 * Replaces a piece with the merged one. It keeps the old attributes and does nothing until the merge animation ends.
 */
export function mergePiece(battle: Battle, cell: MapCell, grown: FieldPiece): void {
  disarm(battle, cell);
  setPiece(battle, cell, grown);
  cell.moving = false;
  cell.merging = MERGE_TIME;
}

/** Returns the range of a cannon in cells, or 0 if there is no such cannon. */
export function rangeInCells({ env, fight }: Battle, type: number, lv: number): number {
  const row = env.getAttrById(cannonId(type, lv));
  if (!row) return 0;
  let cells = Number(row.Range);
  if (env.pet && fight?.pet !== false) {
    if (env.pet.id === 5) cells += env.pet.highSkill ? 1 : 0.5;
    if (type === 1) cells += 0.01 * Math.max(0, decodeNum(env.pet.sq5));
  }
  return cells;
}

export function refreshRange(battle: Battle, cell: MapCell): void {
  cell.range_ge = rangeInCells(battle, cell.type, cell.lv);
  cell.range = cell.range_ge * battle.field.cellSize;
}

/** Returns the damage factor of the player's pet: pet 7 strengthens light cannons, pet 8 shadow cannons. */
function petDamageFactor(pet: PetRecord | undefined, isLight: boolean): number {
  if (pet?.id !== (isLight ? 7 : 8)) return 1;
  return pet.highSkill ? 2 : 1.5;
}

/** Returns the attributes that a cannon has, or would have, on the field. */
export function statsOf(battle: Battle, piece: FieldPiece): CannonStats {
  const { env, fight, gods } = battle;
  const { type, lv, d } = piece;
  const row = env.getAttrById(cannonId(type, lv))!;
  if (fight?.levelsOnly) return challengeStats(row, lv);
  const record = starDetail(d);
  const isLight = type === 1;
  const level = isStar(lv) ? Math.max(1, decodeNum(record?.l)) : env.getResearchLvById(type, lv);
  const godFactor = (isLight ? gods.light : gods.shadow) ? GOD_FACTOR : 1;
  // The levels of star cannons count from 1, research levels from 0.
  const levelBonus = 1 + env.getPaoLvDamage(isStar(lv) ? level - 1 : level) / 100;
  const buffs = isLight ? env.buffs.light : env.buffs.shadow;
  return cannonStats(
    row,
    { lv, star: starsOf(battle, piece), level, record },
    buffs,
    godFactor * petDamageFactor(env.pet, isLight) * levelBonus * env.buffs.factor,
  );
}

/** Recalculates all attributes of the cell's cannon and resets its skill and its orbs. */
export function refreshCannon(battle: Battle, cell: MapCell): void {
  if (!isCannon(cell)) return;
  const { gun } = cell;
  const row = battle.env.getAttrById(cell.id)!;
  const stats = statsOf(battle, cell as FieldPiece);
  refreshRange(battle, cell);
  cell.damage = stats.damage;
  cell.baseDamage = stats.damage;
  cell.interval = stats.interval;
  cell.critRate = stats.critRate;
  cell.critical = stats.critical;
  cell.mingzhong = stats.mingzhong;
  cell.chuantou = stats.chuantou;
  cell.skill = Number(row.skill);

  gun.skill = SKILLS[cell.skill] ?? NO_SKILL;
  gun.strong = row.Grow !== '' && cell.star > 0;
  gun.oInterval = stats.interval;
  gun.burst = 0;
  gun.attackIndex = 0;
  gun.hitCount = 0;
  gun.lastTarget = undefined;
  setOrbs(battle, cell);
  gun.skill.setUp?.(battle, cell);
  gun.cooldown = gun.fullCooldown;
}

/** Resets a cannon for a new wave: its target, and what its skill and its orbs have gained. */
export function resetForWave(battle: Battle, cell: MapCell): void {
  if (!isCannon(cell)) return;
  const { gun } = cell;
  cell.target = undefined;
  gun.lastTarget = undefined;
  gun.attackIndex = 0;
  if (cell.skill === DEATH_BREATH) refreshCannon(battle, cell);
  else refreshOrbs(battle, cell);
}

export function stepCell(battle: Battle, cell: MapCell): void {
  if (cell.merging > 0) {
    cell.merging--;
    if (cell.merging === 0) refreshCannon(battle, cell);
    return;
  }
  if (!isCannon(cell)) return;
  if (cell.moving) disarm(battle, cell);
  else stepCannon(battle, cell);
}
