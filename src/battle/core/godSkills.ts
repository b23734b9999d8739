import { NumMath } from '../../core/numMath.ts';
import { shootAt, shootPiercing } from './cannonBullet.ts';
import { FIRE_COLOUR } from './effects.ts';
import { turnTo } from './firing.ts';
import { isWithin } from './geometry.ts';
import type { Cannon, Skill } from './gun.ts';
import { rollCrit } from './hits.ts';
import { activeLaser, aimLaser, removeLaser } from './laser.ts';
import { launchLightning } from './lightning.ts';
import type { Battle, Effect, Monster } from './model.ts';
import { applyAround, grownDamage, hitWithEffect, paralysis, STUN } from './skillTools.ts';
import { byStar } from './stars.ts';
import { isInRange } from './targeting.ts';

/** Height above a monster at which the lightning of skill 23 starts. */
const STORM_HEIGHT = 150;
const TARGET_MARK: Effect = { type: 'targetMark', time: 120 };

/** Adds a monster to the list. Returns false if it was already in it. */
function addOnce(list: Monster[], monster: Monster): boolean {
  if (list.includes(monster)) return false;
  list.push(monster);
  return true;
}

/** Fires three piercing bullets, 30 degrees apart. */
function shootFan(battle: Battle, cannon: Cannon, target: Monster): void {
  for (const sine of [-0.5, 0, 0.5]) shootPiercing(battle, cannon, target, sine, 4);
}

/** The skills of gods and demons by number. Skills 16 and 22 are buffs, see gods.ts. */
export const godSkills: Readonly<Record<number, Skill>> = {
  /** Increases its damage with each shot during a wave. */
  13: {
    shoot(battle, cannon, target) {
      const { gun } = cannon;
      const factor = 1 + 0.25 * Math.min(4, Math.max(1, gun.star - 4));
      cannon.damage = grownDamage(cannon.baseDamage, factor, gun.attackIndex, 1000);
      gun.attackIndex++;
      shootAt(battle, cannon, target);
    },
  },

  /** Fires three critical bullets, which gain half of their original damage with each monster they pierce. */
  14: {
    firesWithoutTarget: true,
    setUp(_battle, cannon) {
      cannon.critRate = 1;
    },
    shoot: shootFan,
    onHit(bullet) {
      const { damage, baseDamage } = bullet;
      bullet.damage = NumMath.add(damage, NumMath.multi(baseDamage, 0.5));
      return damage;
    },
  },

  /** Fires a piercing bullet that stuns each monster once and may kill stunned or frozen ones at once. */
  15: {
    shoot(battle, cannon, target) {
      shootPiercing(battle, cannon, target, 0, 6);
    },
    onHit(bullet, monster) {
      const { battle, gun, damage } = bullet;
      const helpless = !monster.isBoss && monster.isStunnedOrFrozen();
      bullet.instantKill = helpless && battle.random() < byStar(gun.star, 0, 0.001, 0.002, 0.005);
      if (addOnce(battle.gods.stoppedBySkill15, monster)) monster.addBuff(STUN);
      return damage;
    },
  },

  /** Poisons all monsters on the field; the poison depends on the damage of this cannon. */
  17: {
    setUp({ gods, wave }, cannon) {
      const { poison, slow } = gods;
      if (!poison) return;
      poison.damage = NumMath.multi(cannon.damage, 5);
      poison.source = cannon;
      for (const monster of wave.monstersJs) {
        monster.addBuff(poison);
        if (slow) monster.addBuff(slow);
      }
    },
  },

  /** Points a laser beam at its target, which damages all monsters on its way. */
  18: {
    onStep(battle, cannon) {
      if (!cannon.target || cannon.target.die) return removeLaser(battle, cannon);
      turnTo(battle, cannon, cannon.target);
      aimLaser(battle, cannon);
    },
    fireInstantly(_battle, cannon) {
      activeLaser(cannon)?.fire(cannon, byStar(cannon.gun.star, 0, 0.3, 0.6, 1));
    },
  },

  /** Puts an effect on its targets: when one of them dies, the damage of the cannon increases. */
  19: {
    setUp(_battle, cannon) {
      cannon.gun.effect = { type: 'breath', time: 9999999, source: cannon };
    },
    onHit: hitWithEffect,
  },

  /**
   * Fires three bullets that slow; close to the cannon they paralyse each monster once per wave instead. Above 5 stars,
   * the cannon regularly freezes all slowed monsters.
   */
  20: {
    firesWithoutTarget: true,
    slows: true,
    setUp(_battle, cannon) {
      const { gun } = cannon;
      gun.effect = { type: 'slow', slow: 0.5, time: 240, id: 20, source: cannon };
      if (gun.star > 5) gun.fullCooldown = 1200;
    },
    shoot: shootFan,
    onHit({ battle, gun, damage, startX, startY }, monster) {
      const close = isWithin(monster, startX, startY, battle.field.cellSize);
      const stops = close && addOnce(battle.gods.stoppedBySkill20, monster);
      monster.addBuff(stops ? paralysis(300) : gun.effect!);
      return damage;
    },
    onCooldownEnd(battle, { gun }) {
      const time = byStar(gun.star, 0, 60, 120, 180);
      for (const monster of battle.wave.monstersJs)
        if (monster.hasBuff('slow')) monster.addBuff({ type: 'freeze', time });
    },
  },

  /** Puts a target mark on the target and all monsters around it, so that they take more damage from every hit. */
  21: {
    onHit({ battle, damage }, target) {
      applyAround(battle, target, 2, TARGET_MARK);
      return damage;
    },
  },

  /** Fires normal bullets and regularly strikes all monsters on the field with lightning. */
  23: {
    setUp(_battle, { gun }) {
      gun.fullCooldown = 120;
    },
    onCooldownEnd(battle, cannon) {
      let strikes = 0;
      for (const monster of battle.wave.monstersJs) {
        if (monster.die) continue;
        const bolt = launchLightning(battle, cannon, monster.x, monster.y + STORM_HEIGHT, monster);
        if (battle.random() < byStar(cannon.gun.star, 0.1, 0.15, 0.2, 0.25)) bolt.effect = paralysis(120);
        strikes++;
      }
      if (strikes > 0) battle.events.sound('bulletLighting');
    },
  },

  /** Damages all monsters in range with fire. Above 5 stars they continue to burn. */
  24: {
    setUp(_battle, cannon) {
      const { gun } = cannon;
      if (gun.star <= 5) return;
      gun.effect = { type: 'burn', damage: NumMath.multi(cannon.damage, 4), time: byStar(gun.star, 0, 119, 239, 479) };
    },
    fireInstantly(battle, cannon) {
      const { critRate, damage, gun } = cannon;
      for (const monster of battle.wave.monstersJs) {
        if (monster.die || !isInRange(cannon, monster)) continue;
        monster.hit(damage, FIRE_COLOUR, rollCrit(battle, critRate), 1, cannon, true);
        if (gun.effect) monster.addBuff(gun.effect);
      }
      battle.events.sound('fire');
      battle.events.fired(cannon);
    },
  },
};
