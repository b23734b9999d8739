import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import { type Bullet, shootAt, shootThrough } from './bullet.ts';
import { SPREAD_AT_7 } from './constants.ts';
import { turnTo } from './firing.ts';
import type { Cannon, Skill } from './gun.ts';
import { dropLaser, heldLaser, holdLaser } from './laser.ts';
import { strikeAt } from './lightning.ts';
import type { Battle, Effect, Monster } from './model.ts';
import { forOthersWithin, isCrit, isWithin } from './near.ts';
import { petSet } from './petSet.ts';
import { byStar } from './stars.ts';
import { isInRange } from './targeting.ts';

const FIRE_COLOUR = 0xc86432;
const SHOCK_COLOUR = 0x858585;

const BURST_INTERVAL = 10;
/** A bouncing bullet finds its next monster within this distance. */
const BOUNCE = 200;
/** So far above a monster the storm's lightning begins. */
const STORM_HEIGHT = 150;

const BURNING: Effect = { type: 'fire', time: 40 };
const STUN: Effect = { type: 'lock', time: 120 };
const TARGET_MARK: Effect = { type: 'biaoji', time: 120 };
const paralysis = (time: number): Effect => ({ type: 'mabi', time });

/** With one set of pet equipment the skills for several monsters reach twice as far. */
const reachFactor = ({ env }: Battle): 1 | 2 => (petSet(env) === 5 ? 2 : 1);

/** Damage that grew with each of so many shots; beyond the limit a plain number would overflow. */
function grown(base: BigNum, factor: number, shots: number, limit: number): BigNum {
  if (shots <= limit) return NumMath.multi(base, factor ** shots);
  return NumMath.bigNumMulti(base, NumMath.pow(factor, shots, limit));
}

/** Gives an effect to everyone around a bullet's target, the target last. */
function giveAround(battle: Battle, target: Monster, cells: number, effect: Effect): void {
  forOthersWithin(battle, target.x, target.y, cells * battle.field.cellSize, target, (monster) =>
    monster.addBuff(effect),
  );
  target.addBuff(effect);
}

function giveEffect({ gun, damage }: Bullet, target: Monster): BigNum {
  target.addBuff(gun.effect!);
  return damage;
}

/** True at the first time in a wave. */
function isFirst(list: Monster[], monster: Monster): boolean {
  if (list.includes(monster)) return false;
  list.push(monster);
  return true;
}

/** Three piercing bullets, 30 degrees apart. */
function fan(battle: Battle, cannon: Cannon, target: Monster): void {
  for (const sine of [-0.5, 0, 0.5]) shootThrough(battle, cannon, target, sine, 4);
}

/** Above 5 stars the exploding bullets hurt healthy monsters more. */
const onHealthy = ({ gun }: Bullet, monster: Monster, damage: BigNum): BigNum =>
  gun.star > 5 && monster.hpPer > 0.5 ? NumMath.multi(damage, gun.star - 4) : damage;

/** The next living monster in front of a bullet's target or behind it, if it is near enough. */
function neighbour({ battle, x, y }: Bullet, target: Monster, side: 1 | -1): Monster | undefined {
  const monsters = battle.wave.monstersJs;
  let at = monsters.indexOf(target) + side;
  while (monsters[at]?.die) at += side;
  const next = monsters[at];
  return next && (next.x - x) ** 2 + (next.y - y) ** 2 <= BOUNCE ** 2 ? next : undefined;
}

/** What each skill does, by its number. Those that are missing act through their presence or in matches only. */
export const SKILLS: Readonly<Record<number, Skill>> = {
  /** After a pause two quick shots of double damage; the second may kill outright. */
  1: {
    armed: true,
    setUp(_battle, { gun }) {
      gun.fullCooldown = gun.strong ? 270 : 540;
    },
    shot(battle, cannon, target) {
      const { gun } = cannon;
      if (gun.burst === 0 && gun.cooldown <= 0) {
        gun.burst = 2;
        gun.cooldown = gun.fullCooldown;
        cannon.damage = NumMath.multi(cannon.oDamage, 2);
        cannon.interval = BURST_INTERVAL;
      }
      const bullet = shootAt(battle, cannon, target);
      if (gun.burst === 0) return;
      gun.burst--;
      if (gun.burst > 0) return;
      cannon.damage = cannon.oDamage;
      cannon.interval = gun.oInterval;
      bullet.instantKill = battle.random() < byStar(gun.star, 0, 0.005, 0.01, 0.02) && !target.isBoss;
    },
  },

  /** Poison. */
  2: {
    setUp(_battle, cannon) {
      const damage = NumMath.multi(cannon.damage, cannon.gun.strong ? 0.5 : 0.25);
      cannon.gun.effect = { type: 'poison', damage, time: 599, source: cannon };
    },
    hit({ battle, gun, damage }, target) {
      if (battle.random() < byStar(gun.star, 0, 0.2, SPREAD_AT_7, 0.8)) giveAround(battle, target, 1, gun.effect!);
      else target.addBuff(gun.effect!);
      return damage;
    },
  },

  /** Now and then a fire all around the cannon. */
  3: {
    shot(battle, cannon, target) {
      const bullet = shootAt(battle, cannon, target);
      bullet.luck = battle.random() < (cannon.gun.strong ? 0.5 : 0.25) ? 1 : 0;
    },
    hit(bullet, target) {
      const { battle, source, oDamage, damage } = bullet;
      if (bullet.luck > 0) {
        bullet.colour = FIRE_COLOUR;
        forOthersWithin(battle, source.px, source.py, source.range, target, (monster) => {
          bullet.splash(monster, onHealthy(bullet, monster, oDamage));
          monster.addBuff(BURNING);
        });
        if (isInRange(source, target)) target.addBuff(BURNING);
      }
      return onHealthy(bullet, target, damage);
    },
  },

  /** Each tenth hit is a heavy one that stuns. */
  4: {
    hit({ gun, damage }, target) {
      const onStunned = gun.star > 5 && target.checkHaveBuff('lock') ? 5 + 2.5 * (gun.star - 6) : 1;
      gun.hitCount++;
      if (gun.hitCount < (gun.star >= 8 ? 4 : gun.strong ? 5 : 10)) return NumMath.multi(damage, onStunned);
      gun.hitCount = 0;
      target.addBuff(STUN);
      return NumMath.multi(damage, 3.5 * onStunned);
    },
  },

  /** Grows as long as it shoots at the same monster. */
  5: {
    shot(battle, cannon, target) {
      const { gun } = cannon;
      if (cannon.target === gun.lastTarget) gun.attackIndex++;
      else {
        const keepsHalf = gun.attackIndex >= 2 && battle.random() < byStar(gun.star, 0, 0.05, 0.1, 0.2);
        gun.attackIndex = keepsHalf ? Math.floor(gun.attackIndex / 2) : 0;
        gun.lastTarget = cannon.target;
      }
      cannon.damage = grown(cannon.oDamage, gun.strong ? 1.4 : 1.2, gun.attackIndex, 2000);
      shootAt(battle, cannon, target);
    },
  },

  /** Slows everyone around the target. */
  6: {
    slows: true,
    setUp(_battle, { gun }) {
      gun.effect = { type: 'slow', slow: byStar(gun.star, gun.strong ? 0.4 : 0.2, 0.5, 0.55, 0.6), time: 240, id: 6 };
    },
    hit({ battle, gun, damage }, target) {
      giveAround(battle, target, 1, gun.effect!);
      return damage;
    },
  },

  /** Slows, and falls upon whoever is slow already. */
  7: {
    slows: true,
    setUp(_battle, { gun }) {
      gun.effect = { type: 'slow', slow: gun.strong ? 0.6 : 0.3, time: 180, id: 7 };
    },
    hit({ gun, damage }, target) {
      const falls = gun.star > 5 && target.speed <= 0.3 * target.oSpeed;
      if (falls) target.addBuff(paralysis(60));
      target.addBuff(gun.effect!);
      return falls ? NumMath.multi(damage, byStar(gun.star, 1, 3, 5, 8)) : damage;
    },
  },

  /** Lightning for several monsters at once. */
  8: {
    blind: true,
    shot(battle, cannon, target) {
      const { star, strong, muzzleX, muzzleY } = cannon.gun;
      cannon.damage = NumMath.multi(cannon.oDamage, strong ? 2 / 3 : 0.5);
      let bolts = 4 * reachFactor(battle);
      const strike = (monster: Monster): void => {
        strikeAt(battle, cannon, muzzleX, muzzleY, monster).finishes = byStar(star, 0, 0.1, 0.2, 0.4);
        bolts--;
      };
      if (!target.die && target === cannon.target) strike(target);
      for (const monster of battle.wave.monstersJs) {
        if (bolts === 0) break;
        if (monster !== target && !monster.die && isInRange(cannon, monster)) strike(monster);
      }
      battle.say.sound('bulletLighting');
    },
  },

  /** Now and then a shock that paralyses everyone around the target. */
  9: {
    shot(battle, cannon, target) {
      const { star, strong } = cannon.gun;
      const bullet = shootAt(battle, cannon, target);
      if (battle.random() + (battle.env.hardMode ? 0.02 : 0) >= (strong ? 0.14 : 0.07)) return;
      bullet.luck = battle.random() < byStar(star, 0, 0.03, 0.05, 0.08) ? 180 : 120;
    },
    hit(bullet, target) {
      const { battle, luck, damage, oDamage } = bullet;
      if (luck === 0) return damage;
      const shock = paralysis(luck);
      bullet.colour = SHOCK_COLOUR;
      forOthersWithin(battle, target.x, target.y, battle.field.cellSize, target, (monster) => {
        bullet.splash(monster, oDamage);
        monster.addBuff(shock);
      });
      target.addBuff(shock);
      return damage;
    },
  },

  /** Poison that stacks up. */
  10: {
    setUp(_battle, cannon) {
      const { star, strong } = cannon.gun;
      const damage = NumMath.multi(cannon.damage, star > 5 ? 0.6 : 0.3);
      cannon.gun.effect = { type: 'greatPoison', damage, time: strong ? 479 : 239, source: cannon };
    },
    hit: giveEffect,
  },

  /** Bounces from monster to monster. */
  11: {
    shot(battle, cannon, target) {
      const more = 2 * Math.max(0, cannon.gun.star - 5);
      shootAt(battle, cannon, target).bounces = 4 * reachFactor(battle) + more;
    },
    hit(bullet, target) {
      const { battle, gun, damage } = bullet;
      if (bullet.bounces === 0) return damage;
      const ahead = neighbour(bullet, target, -1);
      const behind = neighbour(bullet, target, 1);
      const next = ahead && behind ? (battle.random() < 0.5 ? ahead : behind) : (ahead ?? behind);
      if (!next) return damage;
      bullet.bounces--;
      bullet.target = next;
      if (gun.star <= 5) bullet.damage = NumMath.multi(damage, gun.strong ? 0.75 : 0.5);
      return damage;
    },
  },

  /** Bursts among the monsters; above 5 stars the more they are, the harder. */
  12: {
    hit(bullet, target) {
      const { battle, gun, source } = bullet;
      const reach = (gun.strong ? 1 : 0.5) * reachFactor(battle) * battle.field.cellSize;
      let { damage } = bullet;
      if (gun.star > 5) {
        let hits = 1;
        forOthersWithin(battle, target.x, target.y, reach, target, () => hits++);
        damage = NumMath.multi(damage, (gun.star - 5) * hits);
      }
      forOthersWithin(battle, target.x, target.y, reach, target, (monster) => bullet.splash(monster, damage, source));
      return damage;
    },
  },

  /** Grows with every shot of a wave. */
  13: {
    shot(battle, cannon, target) {
      const { gun } = cannon;
      const factor = 1 + 0.25 * Math.min(4, Math.max(1, gun.star - 4));
      cannon.damage = grown(cannon.oDamage, factor, gun.attackIndex, 1000);
      gun.attackIndex++;
      shootAt(battle, cannon, target);
    },
  },

  /** A critical fan that gains half its damage with each monster it pierces. */
  14: {
    blind: true,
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

  /** Runs through everything, stuns each monster once, and may kill outright who can't move. */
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

  /** Lends its damage to the poison that everyone on the field suffers. */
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

  /** A beam through everything, as long as there is a target. */
  18: {
    watch(battle, cannon) {
      if (!cannon.target || cannon.target.die) return dropLaser(battle, cannon);
      turnTo(battle, cannon, cannon.target);
      holdLaser(battle, cannon);
    },
    blaze(_battle, cannon) {
      heldLaser(cannon)?.fire(cannon, byStar(cannon.gun.star, 0, 0.3, 0.6, 1));
    },
  },

  /** Whoever carries its breath and dies strengthens it. */
  19: {
    setUp(_battle, cannon) {
      cannon.gun.effect = { type: 'haila', time: 9999999, source: cannon };
    },
    hit: giveEffect,
  },

  /** A fan that slows, and freezes the blood of whoever comes close, once a wave. */
  20: {
    blind: true,
    slows: true,
    setUp(_battle, cannon) {
      cannon.gun.effect = { type: 'slow', slow: 0.5, time: 240, id: 20, source: cannon };
    },
    shot: fan,
    hit({ battle, gun, damage, startX, startY }, monster) {
      const close = isWithin(monster, startX, startY, battle.field.cellSize);
      const stops = close && isFirst(battle.gods.yunListForSkill20, monster);
      monster.addBuff(stops ? paralysis(300) : gun.effect!);
      return damage;
    },
  },

  /** Marks everyone around the target for all others. */
  21: {
    hit({ battle, damage }, target) {
      giveAround(battle, target, 2, TARGET_MARK);
      return damage;
    },
  },

  /** Besides its shots, a storm on every monster of the field. */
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
      if (strikes > 0) battle.say.sound('bulletLighting');
    },
  },

  /** Burns everyone in range; above 5 stars they burn on, and now and then all who are slow freeze. */
  24: {
    setUp(_battle, cannon) {
      const { gun } = cannon;
      if (gun.star <= 5) return;
      gun.fullCooldown = 1200;
      gun.effect = { type: 'burn', damage: NumMath.multi(cannon.damage, 4), time: byStar(gun.star, 0, 119, 239, 479) };
    },
    blaze(battle, cannon) {
      const { critRate, damage, gun } = cannon;
      for (const monster of battle.wave.monstersJs) {
        if (monster.die || !isInRange(cannon, monster)) continue;
        monster.hit(damage, FIRE_COLOUR, isCrit(battle, critRate), 1, cannon, true);
        if (gun.effect) monster.addBuff(gun.effect);
      }
      battle.say.sound('fire');
      battle.say.fired(cannon);
    },
    cooldown(battle, { gun }) {
      const time = byStar(gun.star, 0, 60, 120, 180);
      for (const monster of battle.wave.monstersJs)
        if (monster.checkHaveBuff('slow')) monster.addBuff({ type: 'freeze', time });
    },
  },
};
