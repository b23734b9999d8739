import type { Battle, BattlePet, Effect, Monster, PetShot } from '../battle/core/model.ts';
import { NumMath } from '../core/numMath.ts';
import type { BigNum } from '../core/records.ts';
import { SET } from '../data/itemIds.ts';
import { MonsterAvoidance } from './monsterAvoidance.ts';
import type { PetTraits } from './petRules.ts';

/** Duration of a pose. All times in this file are in battle steps. */
const POSE_TIME = 12;
/** Minimum duration of a flight. The pet flies one unit per step, or slower over short distances. */
const MIN_FLIGHT = 60;
/** The swoop set: the pet attacks almost without pause for `time` steps, then normally for just as long. */
const SWOOP = { time: 360, interval: 9 };
/** The claw set: a share of the monster's hit points, up to `limit` times the pet's damage. */
const CLAW = { share: 0.25, limit: 100, critical: 2 };
const CLAW_MARK: Effect = { type: 'clawMark' };

/* Skills by pet kind. `normal` and `high` are the values of the normal and the advanced skill. */

/** Poisons the monster. The values are shares of the damage. */
const POISON = { kind: 1, normal: 0.2, high: 0.4, time: 1199 };
/** Chance of an instant kill. `pause` is the minimum time between two attempts. */
const INSTANT_KILL = { kind: 2, normal: 0.05, high: 0.1, pause: 240 };
/** Each shot shortens the attack interval by this time, until the next wave begins. */
const ACCELERATION = { kind: 3, normal: 6, high: 12, minInterval: 12 };
/**
 * Marks the monster. When the mark ends, monsters within `range` cells take this share of the damage that the marked
 * one has taken.
 */
const MARK = { kind: 4, normal: 0.2, high: 0.4, range: 0.5 };
/** The damage is random: `min` times the normal damage, plus up to this factor. */
const RANDOM_DAMAGE = { kind: 6, normal: 2, high: 4.5, min: 0.5 };
/** Chance of a second shot in the same attack. */
const DOUBLE_SHOT = { kind: 10, normal: 0.4, high: 0.8 };
/** Damages all monsters within this range, in cells. */
const BURST = { kind: 11, normal: 0.5, high: 1 };
/** Damage factor against monsters that have an effect such as poison. */
const CRUELTY = { kind: 12, normal: 2, high: 3 };

/** Colour of the damage numbers of cruel hits. */
const BLACK = 0;

/** For each pet kind, the id of a cannon whose shots look the same. */
const SHOTS = [213, 108, 222, 106, 122, 104, 202, 102, 218, 112, 221, 117, 215];

/** Returns the value of the pet's skill. */
const skillValue = (skill: { normal: number; high: number }, { high }: PetTraits): number =>
  high ? skill.high : skill.normal;

/** Returns how long the pet hovers after an attack before it flies on. */
function hoverTime(interval: number): number {
  if (interval < 30) return 0;
  if (interval < 60) return 2;
  return interval < 120 ? 3 : 6;
}

const crueltyFactor = (traits: PetTraits, monster: Monster): number =>
  traits.kind === CRUELTY.kind && monster.hasAnyBuff() ? skillValue(CRUELTY, traits) : 1;

/** Picks a random living monster, without allocating a list of them. */
function randomMonster({ wave, random }: Battle): Monster | undefined {
  let living = 0;
  for (const monster of wave.monstersJs) if (!monster.die) living++;
  let index = Math.floor(living * random());
  for (const monster of wave.monstersJs) if (!monster.die && index-- === 0) return monster;
  return undefined;
}

/** The pet in battle: flies around above the field and shoots at regular intervals. */
export class FlyingPet implements BattlePet {
  /** Whether the pet takes part at the moment. Set by the battle. */
  isFighting = false;
  weakSpot = 0;

  x = 0;
  y = 0;
  facing: 1 | -1 = 1;
  /** Picture of the pet: 0 and 1 in flight, 2 to 4 during an attack. */
  pose = 0;
  /** Direction of the shot in degrees; undefined unless the pet is attacking. */
  aim: number | undefined;

  #traits: PetTraits | undefined;
  #steps = 0;
  #target: Monster | undefined;
  #attacking = false;
  /** Next picture of the attack, from 0 to 2. The pet shoots on the second one. */
  #frame = 0;
  /** Steps until the next attack. */
  #untilAttack = 0;
  /** Steps for which the pet still hovers after an attack. */
  #hover = 0;
  /** Remaining steps of the current flight, and the movement per step. */
  #flight = 0;
  #dx = 1;
  #dy = 0;
  readonly #avoidance = new MonsterAvoidance();
  /** State of the second shot of a double attack. */
  #secondShot: 'none' | 'due' | 'running' = 'none';
  /** Steps until the next attempt at an instant kill. */
  #untilKillAttempt = 0;
  /** Position in the cycle of the swoop set. */
  #swoopStep = 0;
  /** Damage factor. Grows with each kill and is reset for each wave. */
  #rage = 1;
  /** Steps since the last strike against all monsters. */
  #sinceBlast = 0;
  /** Shots that have shortened the attack interval. */
  #acceleratingShots = 0;

  /** Replaces the pet or its attributes. Restarts all timers. */
  become(traits: PetTraits | undefined): void {
    this.#traits = traits;
    this.weakSpot = traits ? (0.5 * traits.weakSpot) / 100 : 0;
    this.x = 0;
    this.y = 0;
    this.facing = 1;
    this.#swoopStep = 0;
    this.#acceleratingShots = 0;
    this.#secondShot = 'none';
    this.#endAttack();
  }

  /** Whether the player has a pet. */
  get chosen(): boolean {
    return this.#traits !== undefined;
  }

  newStageTurn(): void {
    this.#rage = 1;
    this.#sinceBlast = 0;
    this.#acceleratingShots = 0;
  }

  killed(): void {
    this.#rage += this.#traits?.rage ?? 0;
  }

  step(battle: Battle): void {
    const traits = this.#traits;
    if (!traits) return;
    if (!this.#attacking) this.#selectTarget(battle);
    this.#avoidance.step(this, battle);
    if (++this.#steps % POSE_TIME === 0) this.#nextPose(battle, traits);
    if (traits.set === SET.swoop) this.#advanceSwoop();
    if (this.#untilKillAttempt > 0) this.#untilKillAttempt--;
    if (!this.#attacking) {
      if (this.#untilAttack > 0) this.#untilAttack--;
      if (this.#untilAttack === 0 && this.#target && !battle.gameOver) this.#attacking = true;
      else if (this.#hover > 0) this.#hover--;
      else this.#wander(battle);
    }
    if (traits.blast > 0 && ++this.#sinceBlast >= Math.round(60 * (55 - 0.5 * traits.blast))) this.#strikeAll(battle);
  }

  #damage({ field }: Battle): BigNum {
    return NumMath.multi(field.getHighestDamage(), this.#traits!.damageRate * this.#rage);
  }

  get #swooping(): boolean {
    return this.#traits?.set === SET.swoop && this.#swoopStep < SWOOP.time;
  }

  get #interval(): number {
    const traits = this.#traits!;
    if (this.#swooping) return SWOOP.interval;
    if (traits.kind !== ACCELERATION.kind) return traits.interval;
    const reduction = this.#acceleratingShots * skillValue(ACCELERATION, traits);
    return Math.max(ACCELERATION.minInterval, traits.interval - reduction);
  }

  #advanceSwoop(): void {
    this.#swoopStep = (this.#swoopStep + 1) % (2 * SWOOP.time);
    if (this.#swoopStep % SWOOP.time === 0) this.#untilAttack = this.#interval;
  }

  /** Selects the target: the monster that the player has tapped, otherwise the one closest to the palace. */
  #selectTarget({ wave: { focusMonster, monstersJs } }: Battle): void {
    const target = focusMonster && !focusMonster.die ? focusMonster : monstersJs[0];
    this.#target = target?.die ? undefined : target;
  }

  /** Continues the flight to a random point of the field. */
  #wander({ field, random }: Battle): void {
    if (this.#flight === 0) {
      const dx = (random() - 0.5) * field.layout.col * field.cellSize - this.x;
      const dy = (random() - 0.5) * field.layout.row * field.cellSize - this.y;
      this.#flight = Math.max(MIN_FLIGHT, Math.round(Math.hypot(dx, dy)));
      this.#dx = dx / this.#flight;
      this.#dy = dy / this.#flight;
    }
    this.#flight--;
    this.x += this.#dx;
    this.y += this.#dy;
    this.facing = this.#dx >= 0 ? 1 : -1;
  }

  /** Ends the attack and continues flying around. */
  #endAttack(): void {
    this.#attacking = false;
    this.#frame = 0;
    this.#flight = 0;
    this.aim = undefined;
    if (!this.#traits) return;
    this.#untilAttack = this.#interval;
    this.#hover = hoverTime(this.#untilAttack);
  }

  /** Shows the next picture of the flight or the attack, and shoots when the attack reaches its second picture. */
  #nextPose(battle: Battle, { set }: PetTraits): void {
    const target = this.#target;
    if (!this.#attacking) this.pose = this.pose === 0 ? 1 : 0;
    else if (!target || target.die) this.#endAttack();
    else {
      if (this.#frame === 0 && set === SET.swoop) this.#frame = 1;
      this.pose = 2 + this.#frame;
      this.aim = (Math.atan2(target.y - this.y, target.x - this.x) * 180) / Math.PI;
      this.facing = target.x > this.x ? 1 : -1;
      this.#frame++;
      if (this.#frame === 2) this.#shoot(battle, target);
      else if (this.#frame === 3 && this.#secondShot === 'due') {
        this.#secondShot = 'running';
        this.#frame = 1;
      } else if (this.#frame === 3) this.#endAttack();
    }
  }

  #shoot(battle: Battle, target: Monster): void {
    const traits = this.#traits!;
    const { kind, set, critRate, critical, bossDamage, otherDamage } = traits;
    const { random } = battle;
    const damage = this.#damage(battle);
    let factor = 1 + (target.isBoss ? bossDamage : otherDamage);
    const onHit = this.#hitEffect(battle, NumMath.multi(damage, factor));
    if (kind === ACCELERATION.kind && set !== SET.swoop) this.#acceleratingShots++;
    if (kind === RANDOM_DAMAGE.kind) factor *= RANDOM_DAMAGE.min + skillValue(RANDOM_DAMAGE, traits) * random();
    if (this.#secondShot === 'running') this.#secondShot = 'none';
    else if (kind === DOUBLE_SHOT.kind && set !== SET.swoop && this.#secondShot === 'none')
      this.#secondShot = random() < skillValue(DOUBLE_SHOT, traits) ? 'due' : 'none';
    battle.firePetBullet({
      look: SHOTS[kind],
      x: this.x,
      y: this.y,
      target,
      damage: NumMath.multi(damage, factor),
      critRate,
      critical,
      onHit,
    });
    if (set === SET.claw) this.#strikeWithClaws(battle, damage);
  }

  /** Returns the special effect of the pet's skill, which runs when the shot hits. */
  #hitEffect({ field, random }: Battle, damage: BigNum): PetShot['onHit'] {
    const traits = this.#traits!;
    switch (traits.kind) {
      case POISON.kind: {
        const dose = NumMath.multi(damage, skillValue(POISON, traits));
        return (_hit, monster) =>
          monster.addBuff({ type: 'petGreatPoison', damage: dose, time: POISON.time, source: this });
      }
      case INSTANT_KILL.kind:
        return (hit, monster) => {
          if (monster.isBoss || this.#untilKillAttempt > 0) return;
          this.#untilKillAttempt = INSTANT_KILL.pause;
          if (random() >= skillValue(INSTANT_KILL, traits)) return;
          hit.crit = true;
          hit.damage = monster.hp;
          hit.instantKill = true;
        };
      case MARK.kind:
        return (_hit, monster) =>
          monster.addBuff({ type: 'explosion', per: skillValue(MARK, traits), range: MARK.range * field.cellSize });
      case BURST.kind:
        return (hit) => hit.burst(skillValue(BURST, traits) * field.cellSize);
      case CRUELTY.kind:
        return (hit, monster) => {
          const factor = crueltyFactor(traits, monster);
          if (factor === 1) return;
          hit.damage = NumMath.multi(hit.damage, factor);
          hit.colour = BLACK;
        };
      default:
        return undefined;
    }
  }

  /** Damages a random monster with the claw set. This counts neither as the pet's hit nor as its kill. */
  #strikeWithClaws(battle: Battle, damage: BigNum): void {
    const monster = randomMonster(battle);
    if (!monster) return;
    const traits = this.#traits!;
    const share = NumMath.multi(monster.hp, CLAW.share);
    const limit = NumMath.multi(damage, CLAW.limit);
    const crit = battle.random() < traits.baseCritRate;
    const factor = (crit ? CLAW.critical : 1) * crueltyFactor(traits, monster);
    const clawDamage = NumMath.numCompare(share, limit) === 1 ? limit : share;
    monster.hit(NumMath.multi(clawDamage, factor), undefined, crit, 99);
    monster.addBuff(CLAW_MARK);
  }

  /** Damages all monsters; the effect of the first relic. */
  #strikeAll(battle: Battle): void {
    this.#sinceBlast = 0;
    const damage = NumMath.multi(this.#damage(battle), 10);
    for (const monster of battle.wave.monstersJs)
      if (!monster.die) monster.hit(damage, undefined, false, 100, this, true);
  }
}
