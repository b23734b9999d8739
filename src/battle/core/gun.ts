import type { BigNum } from '../../core/records.ts';
import type { CannonBullet } from './cannonBullet.ts';
import type { Laser } from './laser.ts';
import type { Battle, Effect, MapCell, Monster } from './model.ts';

/** Callbacks and properties of a cannon's skill. A cannon without a skill fires plain bullets. */
export interface Skill {
  /** Called after the cannon's attributes were calculated. */
  setUp?(battle: Battle, cannon: Cannon): void;
  /** Called at every step, after the cannon has chosen its target. */
  onStep?(battle: Battle, cannon: Cannon): void;
  /** Fires immediately, instead of recoil and shot. */
  fireInstantly?(battle: Battle, cannon: Cannon): void;
  /** Fires something other than a plain bullet. */
  shoot?(battle: Battle, cannon: Cannon, target: Monster): void;
  /** Called when a bullet reaches a monster. Returns the damage of the hit. */
  onHit?(bullet: CannonBullet, monster: Monster): BigNum;
  /** Called when the cooldown has ended. */
  onCooldownEnd?(battle: Battle, cannon: Cannon): void;

  /** The cannon fires even if its target is gone. */
  firesWithoutTarget?: true;
  /** The cooldown starts again with the next burst, not as soon as it has ended. */
  restartsOnBurst?: true;
  /** The slowing set of the pet equipment increases the damage of its shots. */
  slows?: true;
}

/**
 * State of a cannon, created when it is placed. Shots keep the gun that fired them, even if it is replaced meanwhile.
 */
export interface Gun {
  skill: Skill;
  star: number;
  /** True for star cannons, which have a stronger form of their skill. */
  strong: boolean;
  /** Status effect that its hits apply. */
  effect: Effect | undefined;

  /** Steps since the firing interval last started. */
  time: number;
  /** Normal firing interval; a burst shortens `interval`. */
  oInterval: number;
  /** The recoil consists of three parts of this many steps, then the shot is fired. 0 while there is no recoil. */
  recoil: number;
  recoilTime: number;
  /** Target of the shot that follows the recoil. */
  aimedAt: Monster | undefined;
  /** Direction of the barrel, and the position of its end. */
  dirX: number;
  dirY: number;
  muzzleX: number;
  muzzleY: number;

  cooldown: number;
  fullCooldown: number;
  /** Remaining shots of the current burst. */
  burst: number;
  /** Number of shots that have increased the damage so far. */
  attackIndex: number;
  /** Hits since the last heavy one. */
  hitCount: number;
  lastTarget: Monster | undefined;
  laser: Laser | undefined;
}

/** A cell while a cannon stands on it. */
export interface Cannon extends MapCell {
  damage: BigNum;
  baseDamage: BigNum;
  gun: Gun;
}

export const isCannon = (cell: MapCell): cell is Cannon => cell.isPao;

/** Skill of cannons that only fire plain bullets. */
export const NO_SKILL: Skill = {};

export const createGun = (star: number): Gun => ({
  skill: NO_SKILL,
  star,
  strong: false,
  effect: undefined,
  time: 0,
  oInterval: 0,
  recoil: 0,
  recoilTime: 0,
  aimedAt: undefined,
  dirX: 0,
  dirY: 1,
  muzzleX: 0,
  muzzleY: 0,
  cooldown: 0,
  fullCooldown: 0,
  burst: 0,
  attackIndex: 0,
  hitCount: 0,
  lastTarget: undefined,
  laser: undefined,
});
