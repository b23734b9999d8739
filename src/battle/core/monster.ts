import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import { STOPS } from '../../data/marks.ts';
import { BOSS_WIDTH, CELL, DEATH_BREATH, MONSTER_WIDTH } from './constants.ts';
import { type ActiveEffect, addEffect, clearEffects, explode, findEffect, hasEffect, stepEffects } from './effects.ts';
import { applyBonuses, applyTrialModifiers, BLACK, hitColour, hitSound, rollDodge, rollExecution } from './hits.ts';
import type {
  Battle,
  Colour,
  Effect,
  EffectKind,
  HitKind,
  HitSource,
  Monster,
  MonsterType,
  WaveEntry,
} from './model.ts';
import { byStar } from './stars.ts';

/** How long the health bar stays visible after a change, in steps. */
const BAR_TIME = 180;
/** Interval at which the monsters of a trial regenerate, in steps. */
const REGENERATION_INTERVAL = 600;
/** Least damage that shakes a monster, as a share of its full hit points. */
const SHAKING_SHARE = 0.05;
/** Last stage, counted from 0, in which hits shake monsters. */
const LAST_SHAKING_STAGE = 500;
/** Largest share of the hit points that towers can take. */
const MAX_TOWER_CUT = 0.99;

const DEAD: BigNum = Object.freeze({ value: 0, unit: 0 });

/** Picture of fast monsters in map groups 0 and 1, which have none of their own. */
const FAST_LOOK = '21';

function lookOf({ field: { mapIndex } }: Battle, type: MonsterType, look: string | undefined): string {
  if (look) return look;
  if (type >= 2) return `boss${mapIndex % 3}`;
  const group = mapIndex % 7;
  return type === 1 && group < 2 ? FAST_LOOK : `${group}${type}`;
}

/** A monster on its road. */
export class RoadMonster implements Monster {
  readonly battle: Battle;
  readonly serial: number;
  readonly type: MonsterType;
  readonly isBoss: boolean;
  readonly look: string;
  readonly volume: number;
  readonly baseSpeed: number;
  readonly effects: ActiveEffect[] = [];
  readonly way: readonly { x: number; y: number }[];

  x = 0;
  y = 0;
  facing: 1 | -1 = 1;
  hp: BigNum;
  fullHp: BigNum;
  hpPer = 1;
  speed: number;
  roadLong: number;
  die = false;
  win = false;
  arrived = false;
  time = 0;
  hpTime = 0;
  focused = false;
  marks = 0;
  regeneration: number;
  /** Index of the next waypoint. */
  next = 1;
  /** Share of the hit points that towers take at the moment. */
  towerCut = 0;

  constructor(battle: Battle, { hp, speed, type, roadIndex, look }: WaveEntry, serial: number) {
    const { field, fight, gods } = battle;
    this.battle = battle;
    this.serial = serial;
    this.type = type;
    this.isBoss = type >= 2;
    this.look = lookOf(battle, type, look);
    this.volume = ((this.isBoss ? BOSS_WIDTH : MONSTER_WIDTH) * field.scale) / 2;
    this.baseSpeed = (speed * CELL * field.scale) / 60;
    this.speed = this.baseSpeed;
    this.hp = hp;
    this.fullHp = hp;
    this.way = field.roadPos[roadIndex - 1];
    this.roadLong = field.roadLong[roadIndex - 1];
    this.x = this.way[0].x;
    this.y = this.way[0].y;
    this.regeneration = fight?.traits.regeneration ?? 0;
    this.refreshHp();
    if (gods.poison && !fight?.levelsOnly) {
      this.addBuff(gods.poison);
      if (gods.slow) this.addBuff(gods.slow);
    }
  }

  step(): void {
    this.time++;
    if (this.hpTime > 0) this.hpTime--;
    if (this.die || this.win) return;
    if (this.effects.length > 0) stepEffects(this);
    if (this.die) return;
    if ((this.marks & STOPS) === 0) this.move();
    if (this.regeneration > 0 && this.time % REGENERATION_INTERVAL === 0) {
      const hp = NumMath.add(this.hp, NumMath.multi(this.fullHp, this.regeneration));
      this.hp = NumMath.numCompare(hp, this.fullHp) === 1 ? this.fullHp : hp;
      this.showHp();
    }
  }

  private move(): void {
    const waypoint = this.way[this.next];
    if (!waypoint) return;
    const dx = waypoint.x - this.x;
    const dy = waypoint.y - this.y;
    const distance = Math.sqrt(dx * dx + dy * dy);
    this.roadLong -= this.speed;
    if (distance > 0) {
      const stepX = (dx / distance) * this.speed;
      this.x += stepX;
      this.y += (dy / distance) * this.speed;
      if (Math.abs(stepX) >= 0.1) this.facing = stepX > 0 ? 1 : -1;
    }
    // Snap to the waypoint if it is at most one more step away, or if this step went past it.
    if (distance > 2 * this.speed) return;
    this.x = waypoint.x;
    this.y = waypoint.y;
    this.next++;
    this.arrived = this.next === this.way.length;
  }

  hit(
    damage: BigNum,
    colour: Colour | undefined,
    crit: boolean,
    kind: HitKind,
    source?: HitSource,
    silent = false,
    instantKill = false,
  ): void {
    if (this.die || this.win) return;
    const { battle } = this;
    if (rollDodge(battle, source)) {
      battle.events.dodged(this);
      return;
    }
    const sound = silent ? undefined : hitSound(kind, crit, colour);
    if (sound) battle.events.sound(sound);
    const kills = instantKill || rollExecution(this, source);
    // Calculate the damage even if it isn't needed: the bonuses also collect it for the explosion of pet 4.
    const modified = applyTrialModifiers(battle, applyBonuses(this, damage, crit, kind, source), source);
    const dealt = kills ? this.hp : modified;
    const share = NumMath.divideForPer(dealt, this.fullHp);
    battle.events.damaged(this, dealt, kills ? BLACK : hitColour(kind, crit, colour), crit, share);
    if (share >= SHAKING_SHARE) this.shake(dealt);
    this.hp = NumMath.minuse(this.hp, dealt);
    if (kills || (this.hp.unit === 0 && this.hp.value < 1)) this.goDie(source);
    this.showHp();
  }

  private shake(damage: BigNum): void {
    const { env, fight, events } = this.battle;
    if (!fight && env.stage > LAST_SHAKING_STAGE) return;
    const force = damage.unit === this.fullHp.unit ? damage.value / this.fullHp.value : 0;
    events.shaken(this, Math.min(1, Math.max(0.2, force)));
  }

  private showHp(): void {
    this.hpTime = BAR_TIME;
    this.hpPer = NumMath.divideForPer(this.hp, this.fullHp);
  }

  private goDie(source: HitSource | undefined): void {
    const { wave, gods, shots, events } = this.battle;
    const bonus = findEffect(this, 'breath')?.source;
    const blast = findEffect(this, 'explosion');
    this.hp = DEAD;
    this.die = true;
    this.time = 0;
    this.focused = false;
    clearEffects(this);
    if (wave.focusMonster === this) wave.focusMonster = undefined;
    removeFrom(gods.stoppedBySkill15, this);
    removeFrom(gods.stoppedBySkill20, this);
    shots.fadeShotsAt(this);
    if (bonus) this.strengthenKiller(bonus);
    if (blast) explode(this, blast);
    source?.killed?.(this);
    events.killed(this, source);
  }

  remove(): void {
    this.die = true;
    clearEffects(this);
  }

  /** Doubles or quadruples the damage of cannon 231 when a monster dies under its effect. */
  private strengthenKiller(cannon: HitSource): void {
    if (!cannon.damage || cannon.skill !== DEATH_BREATH) return;
    const chance = byStar(cannon.star ?? 0, 0, 0.2, 0.5, 1);
    cannon.damage = NumMath.multi(cannon.damage, chance > 0 && this.battle.random() < chance ? 4 : 2);
  }

  refreshHp(): void {
    const { env, fight } = this.battle;
    const cut = fight ? 0 : Math.min(this.isBoss ? env.bossHpCut : env.monsterHpCut, MAX_TOWER_CUT);
    if (cut === this.towerCut) return;
    const factor = (1 - cut) / (1 - this.towerCut);
    this.hp = NumMath.multi(this.hp, factor);
    this.fullHp = NumMath.multi(this.fullHp, factor);
    this.towerCut = cut;
  }

  addBuff(effect: Effect): void {
    if (!this.die) addEffect(this, effect);
  }

  hasBuff(kind: EffectKind): boolean {
    return hasEffect(this, kind);
  }

  hasAnyBuff(): boolean {
    return this.marks !== 0;
  }

  isStunnedOrFrozen(): boolean {
    return hasEffect(this, 'stun') || hasEffect(this, 'freeze');
  }
}

function removeFrom(list: Monster[], monster: Monster): void {
  const at = list.indexOf(monster);
  if (at >= 0) list.splice(at, 1);
}
