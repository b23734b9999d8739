import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import { SET } from '../../data/itemIds.ts';
import { type CannonBullet, shootAt } from './cannonBullet.ts';
import { FIRE_COLOUR } from './effects.ts';
import { forEachOtherWithin } from './geometry.ts';
import type { Gun, Skill } from './gun.ts';
import { launchLightning } from './lightning.ts';
import type { Battle, Effect, Monster } from './model.ts';
import { petSet } from './petSet.ts';
import { applyAround, grownDamage, hitWithEffect, paralysis, STUN } from './skillTools.ts';
import { byStar } from './stars.ts';
import { isInRange } from './targeting.ts';

const SHOCK_COLOUR = 0x858585;
const BURST_INTERVAL = 10;
/** Maximum distance between a bouncing bullet and its next target. */
const BOUNCE_DISTANCE = 200;
const BURNING: Effect = { type: 'fire', time: 40 };

/** Returns the factor for the range or number of targets of some skills: 2 with the spread set of the pet equipment. */
const reachFactor = (battle: Battle): 1 | 2 => (petSet(battle) === SET.spread ? 2 : 1);

/** Returns the damage of skill 3. Above 5 stars it is higher if the monster has more than half of its hit points. */
const damageToHealthy = ({ gun }: CannonBullet, monster: Monster, damage: BigNum): BigNum =>
  gun.star > 5 && monster.hpPer > 0.5 ? NumMath.multi(damage, gun.star - 4) : damage;

/** Returns the number of hits with which skill 4 stuns once. */
function hitsToStun({ star, strong }: Gun): number {
  if (star >= 8) return 4;
  return strong ? 5 : 10;
}

/** Returns the next living monster ahead of the target or behind it, if a bullet can bounce that far. */
function neighbour({ battle, x, y }: CannonBullet, target: Monster, side: 1 | -1): Monster | undefined {
  const monsters = battle.wave.monstersJs;
  let at = monsters.indexOf(target) + side;
  while (monsters[at]?.die) at += side;
  const next = monsters[at];
  return next && (next.x - x) ** 2 + (next.y - y) ** 2 <= BOUNCE_DISTANCE ** 2 ? next : undefined;
}

/** The skills of ordinary and star cannons, by number. */
export const cannonSkills: Readonly<Record<number, Skill>> = {
  /** Regularly fires two quick shots with double damage. The second one may kill at once. */
  1: {
    restartsOnBurst: true,
    setUp(_battle, { gun }) {
      gun.fullCooldown = gun.strong ? 270 : 540;
    },
    shoot(battle, cannon, target) {
      const { gun } = cannon;
      if (gun.burst === 0 && gun.cooldown <= 0) {
        gun.burst = 2;
        gun.cooldown = gun.fullCooldown;
        cannon.damage = NumMath.multi(cannon.baseDamage, 2);
        cannon.interval = BURST_INTERVAL;
      }
      const bullet = shootAt(battle, cannon, target);
      if (gun.burst === 0) return;
      gun.burst--;
      if (gun.burst > 0) return;
      cannon.damage = cannon.baseDamage;
      cannon.interval = gun.oInterval;
      bullet.instantKill = battle.random() < byStar(gun.star, 0, 0.005, 0.01, 0.02) && !target.isBoss;
    },
  },

  /** Poisons the target. Above 5 stars the poison may spread to the monsters around it. */
  2: {
    setUp(_battle, cannon) {
      const damage = NumMath.multi(cannon.damage, cannon.gun.strong ? 0.5 : 0.25);
      cannon.gun.effect = { type: 'poison', damage, time: 599, source: cannon };
    },
    onHit({ battle, gun, damage }, target) {
      if (battle.random() < byStar(gun.star, 0, 0.2, 0.5, 0.8)) applyAround(battle, target, 1, gun.effect!);
      else target.addBuff(gun.effect!);
      return damage;
    },
  },

  /** Sometimes sets fire to all monsters in range of the cannon. */
  3: {
    shoot(battle, cannon, target) {
      const bullet = shootAt(battle, cannon, target);
      bullet.skillRoll = battle.random() < (cannon.gun.strong ? 0.5 : 0.25) ? 1 : 0;
    },
    onHit(bullet, target) {
      const { battle, source, baseDamage, damage } = bullet;
      if (bullet.skillRoll > 0) {
        bullet.colour = FIRE_COLOUR;
        forEachOtherWithin(battle, source.px, source.py, source.range, target, (monster) => {
          bullet.splash(monster, damageToHealthy(bullet, monster, baseDamage));
          monster.addBuff(BURNING);
        });
        if (isInRange(source, target)) target.addBuff(BURNING);
      }
      return damageToHealthy(bullet, target, damage);
    },
  },

  /** Stuns with every tenth hit, which also deals more damage. Stronger cannons need fewer hits. */
  4: {
    onHit({ gun, damage }, target) {
      const factor = gun.star > 5 && target.hasBuff('stun') ? 5 + 2.5 * (gun.star - 6) : 1;
      gun.hitCount++;
      if (gun.hitCount < hitsToStun(gun)) return NumMath.multi(damage, factor);
      gun.hitCount = 0;
      target.addBuff(STUN);
      return NumMath.multi(damage, 3.5 * factor);
    },
  },

  /** Increases its damage with each shot at the same monster. */
  5: {
    shoot(battle, cannon, target) {
      const { gun } = cannon;
      if (cannon.target === gun.lastTarget) gun.attackIndex++;
      else {
        const keepsHalf = gun.attackIndex >= 2 && battle.random() < byStar(gun.star, 0, 0.05, 0.1, 0.2);
        gun.attackIndex = keepsHalf ? Math.floor(gun.attackIndex / 2) : 0;
        gun.lastTarget = cannon.target;
      }
      cannon.damage = grownDamage(cannon.baseDamage, gun.strong ? 1.4 : 1.2, gun.attackIndex, 2000);
      shootAt(battle, cannon, target);
    },
  },

  /** Slows the target and all monsters around it. */
  6: {
    slows: true,
    setUp(_battle, { gun }) {
      gun.effect = { type: 'slow', slow: byStar(gun.star, gun.strong ? 0.4 : 0.2, 0.5, 0.55, 0.6), time: 240, id: 6 };
    },
    onHit({ battle, gun, damage }, target) {
      applyAround(battle, target, 1, gun.effect!);
      return damage;
    },
  },

  /** Slows the target. Above 5 stars, monsters that are already very slow are paralysed and take more damage. */
  7: {
    slows: true,
    setUp(_battle, { gun }) {
      gun.effect = { type: 'slow', slow: gun.strong ? 0.6 : 0.3, time: 180, id: 7 };
    },
    onHit({ gun, damage }, target) {
      const isParalysed = gun.star > 5 && target.speed <= 0.3 * target.baseSpeed;
      if (isParalysed) target.addBuff(paralysis(60));
      target.addBuff(gun.effect!);
      return isParalysed ? NumMath.multi(damage, byStar(gun.star, 1, 3, 5, 8)) : damage;
    },
  },

  /** Strikes several monsters in range with lightning. */
  8: {
    firesWithoutTarget: true,
    shoot(battle, cannon, target) {
      const { star, strong, muzzleX, muzzleY } = cannon.gun;
      cannon.damage = NumMath.multi(cannon.baseDamage, strong ? 2 / 3 : 0.5);
      let bolts = 4 * reachFactor(battle);
      const strike = (monster: Monster): void => {
        launchLightning(battle, cannon, muzzleX, muzzleY, monster).lowHpShare = byStar(star, 0, 0.1, 0.2, 0.4);
        bolts--;
      };
      if (!target.die && target === cannon.target) strike(target);
      for (const monster of battle.wave.monstersJs) {
        if (bolts === 0) break;
        if (monster !== target && !monster.die && isInRange(cannon, monster)) strike(monster);
      }
      battle.events.sound('bulletLighting');
    },
  },

  /** Sometimes paralyses the target and all monsters around it. */
  9: {
    shoot(battle, cannon, target) {
      const { star, strong } = cannon.gun;
      const bullet = shootAt(battle, cannon, target);
      if (battle.random() + (battle.env.hardMode ? 0.02 : 0) >= (strong ? 0.14 : 0.07)) return;
      bullet.skillRoll = battle.random() < byStar(star, 0, 0.03, 0.05, 0.08) ? 180 : 120;
    },
    onHit(bullet, target) {
      const { battle, skillRoll, damage, baseDamage } = bullet;
      if (skillRoll === 0) return damage;
      const shock = paralysis(skillRoll);
      bullet.colour = SHOCK_COLOUR;
      forEachOtherWithin(battle, target.x, target.y, battle.field.cellSize, target, (monster) => {
        bullet.splash(monster, baseDamage);
        monster.addBuff(shock);
      });
      target.addBuff(shock);
      return damage;
    },
  },

  /** Poisons the target. The poison stacks. */
  10: {
    setUp(_battle, cannon) {
      const { star, strong } = cannon.gun;
      const damage = NumMath.multi(cannon.damage, star > 5 ? 0.6 : 0.3);
      cannon.gun.effect = { type: 'greatPoison', damage, time: strong ? 479 : 239, source: cannon };
    },
    onHit: hitWithEffect,
  },

  /** Fires bullets that bounce from monster to monster. */
  11: {
    shoot(battle, cannon, target) {
      const extraBounces = 2 * Math.max(0, cannon.gun.star - 5);
      shootAt(battle, cannon, target).bounces = 4 * reachFactor(battle) + extraBounces;
    },
    onHit(bullet, target) {
      const { battle, gun, damage } = bullet;
      if (bullet.bounces === 0) return damage;
      const ahead = neighbour(bullet, target, -1);
      const behind = neighbour(bullet, target, 1);
      const bothWays = ahead !== undefined && behind !== undefined;
      const next = bothWays && battle.random() >= 0.5 ? behind : (ahead ?? behind);
      if (!next) return damage;
      bullet.bounces--;
      bullet.target = next;
      if (gun.star <= 5) bullet.damage = NumMath.multi(damage, gun.strong ? 0.75 : 0.5);
      return damage;
    },
  },

  /** Fires bullets that also hit all monsters around the target. Above 5 stars, more monsters mean more damage. */
  12: {
    onHit(bullet, target) {
      const { battle, gun, source } = bullet;
      const reach = (gun.strong ? 1 : 0.5) * reachFactor(battle) * battle.field.cellSize;
      let { damage } = bullet;
      if (gun.star > 5) {
        let hits = 1;
        forEachOtherWithin(battle, target.x, target.y, reach, target, () => hits++);
        damage = NumMath.multi(damage, (gun.star - 5) * hits);
      }
      forEachOtherWithin(battle, target.x, target.y, reach, target, (monster) =>
        bullet.splash(monster, damage, source),
      );
      return damage;
    },
  },
};
