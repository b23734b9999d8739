import { NumMath } from '../../core/numMath.ts';
import { shootAt, shootThrough } from './cannonBullet.ts';
import { FIRE_COLOUR } from './effects.ts';
import { turnTo } from './firing.ts';
import type { Cannon, Skill } from './gun.ts';
import { dropLaser, heldLaser, holdLaser } from './laser.ts';
import { strikeAt } from './lightning.ts';
import type { Battle, Effect, Monster } from './model.ts';
import { isCrit, isWithin } from './near.ts';
import { giveAround, grown, hitWithEffect, paralysis, STUN } from './skillTools.ts';
import { byStar } from './stars.ts';
import { isInRange } from './targeting.ts';

/** Height above a monster at which the lightning of skill 23 starts. */
const STORM_HEIGHT = 150;
const TARGET_MARK: Effect = { type: 'biaoji', time: 120 };

/** Adds a monster to the list. Returns false if it was already in it. */
function isFirst(list: Monster[], monster: Monster): boolean {
  if (list.includes(monster)) return false;
  list.push(monster);
  return true;
}

/** Fires three piercing bullets, 30 degrees apart. */
function fan(battle: Battle, cannon: Cannon, target: Monster): void {
  for (const sine of [-0.5, 0, 0.5]) shootThrough(battle, cannon, target, sine, 4);
}

/** The skills of gods and demons by number. Skills 16 and 22 are buffs, see gods.ts. */
export const godSkills: Readonly<Record<number, Skill>> = {
  /** Increases its damage with each shot during a wave. */
  13: {
    shot(battle, cannon, target) {
      const { gun } = cannon;
      const factor = 1 + 0.25 * Math.min(4, Math.max(1, gun.star - 4));
      cannon.damage = grown(cannon.oDamage, factor, gun.attackIndex, 1000);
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
    shot: fan,
    hit(bullet) {
      const { damage, oDamage } = bullet;
      bullet.damage = NumMath.add(damage, NumMath.multi(oDamage, 0.5));
      return damage;
    },
  },

  /** Fires a piercing bullet that stuns each monster once and may kill stunned or frozen ones at once. */
  15: {
    shot(battle, cannon, target) {
      shootThrough(battle, cannon, target, 0, 6);
    },
    hit(bullet, monster) {
      const { battle, gun, damage } = bullet;
      const helpless = !monster.isBoss && monster.checkHaveYunFreeze();
      bullet.instantKill = helpless && battle.random() < byStar(gun.star, 0, 0.001, 0.002, 0.005);
      if (isFirst(battle.gods.yunListForSkill15, monster)) monster.addBuff(STUN);
      return damage;
    },
  },

  /** Poisons all monsters on the field; the poison depends on the damage of this cannon. */
  17: {
    setUp({ gods, wave }, cannon) {
      const { poision, xjPossion } = gods;
      if (!poision) return;
      poision.damage = NumMath.multi(cannon.damage, 5);
      poision.source = cannon;
      for (const monster of wave.monstersJs) {
        monster.addBuff(poision);
        if (xjPossion) monster.addBuff(xjPossion);
      }
    },
  },

  /** Points a laser beam at its target, which damages all monsters on its way. */
  18: {
    watch(battle, cannon) {
      if (!cannon.target || cannon.target.die) return dropLaser(battle, cannon);
      turnTo(battle, cannon, cannon.target);
      holdLaser(battle, cannon);
    },
    fireInstantly(_battle, cannon) {
      heldLaser(cannon)?.fire(cannon, byStar(cannon.gun.star, 0, 0.3, 0.6, 1));
    },
  },

  /** Puts an effect on its targets: when one of them dies, the damage of the cannon increases. */
  19: {
    setUp(_battle, cannon) {
      cannon.gun.effect = { type: 'haila', time: 9999999, source: cannon };
    },
    hit: hitWithEffect,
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
    shot: fan,
    hit({ battle, gun, damage, startX, startY }, monster) {
      const close = isWithin(monster, startX, startY, battle.field.cellSize);
      const stops = close && isFirst(battle.gods.yunListForSkill20, monster);
      monster.addBuff(stops ? paralysis(300) : gun.effect!);
      return damage;
    },
    cooldown(battle, { gun }) {
      const time = byStar(gun.star, 0, 60, 120, 180);
      for (const monster of battle.wave.monstersJs)
        if (monster.checkHaveBuff('slow')) monster.addBuff({ type: 'freeze', time });
    },
  },

  /** Puts a target mark on the target and all monsters around it, so that they take more damage from every hit. */
  21: {
    hit({ battle, damage }, target) {
      giveAround(battle, target, 2, TARGET_MARK);
      return damage;
    },
  },

  /** Fires normal bullets and regularly strikes all monsters on the field with lightning. */
  23: {
    setUp(_battle, { gun }) {
      gun.fullCooldown = 120;
    },
    cooldown(battle, cannon) {
      let strikes = 0;
      for (const monster of battle.wave.monstersJs) {
        if (monster.die) continue;
        const bolt = strikeAt(battle, cannon, monster.x, monster.y + STORM_HEIGHT, monster);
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
        monster.hit(damage, FIRE_COLOUR, isCrit(battle, critRate), 1, cannon, true);
        if (gun.effect) monster.addBuff(gun.effect);
      }
      battle.events.sound('fire');
      battle.events.fired(cannon);
    },
  },
};
