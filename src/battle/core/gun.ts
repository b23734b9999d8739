import type { BigNum } from '../../core/records.ts';
import type { CannonBullet } from './cannonBullet.ts';
import type { Laser } from './laser.ts';
import type { Battle, Effect, MapCell, Monster } from './model.ts';

/** What a skill does; a cannon without one shoots plain bullets. */
export interface Skill {
  /** Once the cannon's attributes stand. */
  setUp?(battle: Battle, cannon: Cannon): void;
  /** Every step, when the cannon knows its target. */
  watch?(battle: Battle, cannon: Cannon): void;
  /** At each decision to fire, in place of recoil and shot. */
  blaze?(battle: Battle, cannon: Cannon): void;
  /** In place of a plain bullet. */
  shot?(battle: Battle, cannon: Cannon, target: Monster): void;
  /** A bullet reaches a monster; gives the damage of this hit. */
  hit?(bullet: CannonBullet, monster: Monster): BigNum;
  /** Whenever the cooldown has run out. */
  cooldown?(battle: Battle, cannon: Cannon): void;

  /** The shot leaves even when its target is gone. */
  blind?: true;
  /** The next fire decision starts the cooldown again, not its end. */
  armed?: true;
  /** The pet equipment's set for slowing cannons changes its damage. */
  slows?: true;
}

/** What a cannon keeps for itself, from its placement on. Shots in flight keep the gun they came from. */
export interface Gun {
  skill: Skill;
  star: number;
  /** Of a star cannon: skills take their second value. */
  strong: boolean;
  /** The status its shots bring along. */
  effect: Effect | undefined;

  /** Steps since the last decision to fire. */
  time: number;
  oInterval: number;
  /** Recoil unit in steps, 0 while the turret rests; the shot leaves after three of them. */
  recoil: number;
  recoilTime: number;
  /** Whom the pending shot is meant for. */
  aimedAt: Monster | undefined;
  /** Direction of the barrel, and its end. */
  dirX: number;
  dirY: number;
  muzzleX: number;
  muzzleY: number;

  cooldown: number;
  fullCooldown: number;
  /** Shots left in a burst. */
  burst: number;
  /** Shots that a growing damage has stacked up. */
  attackIndex: number;
  hitCount: number;
  lastTarget: Monster | undefined;
  laser: Laser | undefined;
}

/** A cell while a cannon stands on it. */
export interface Cannon extends MapCell {
  damage: BigNum;
  oDamage: BigNum;
  gun: Gun;
}

export const isCannon = (cell: MapCell): cell is Cannon => cell.isPao;

/** Plain bullets. */
export const PLAIN: Skill = {};

export const createGun = (star: number): Gun => ({
  skill: PLAIN,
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
