import { starDetail } from '../../core/cannonKinds.ts';
import { getPaoFQByStr } from '../../core/crystals.ts';
import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import type { Cannon } from './gun.ts';
import type { Battle, Effect, MapCell, Monster } from './model.ts';
import { BaseShot, launch, retire } from './shots.ts';

/** Hit distance of an orb in x and in y, before its scale. */
const HIT_DISTANCE = 30;
/** Scale of the pictures. */
export const ORB_SCALE = 0.8;
const MAX_ORBS = 12;

const SLOW: Effect = { type: 'slow', slow: 0.4, time: 180, id: 1001 };

/** Special effect of a kind of orb. Each kind exists as a light and as a shadow orb. */
interface OrbKind {
  /** Returns the damage factor for the number of orbs. */
  damageFactor?(orbs: number): number;
  /** Called when the orb touches a monster. Returns the damage of the hit. */
  onHit?(orb: Orb, monster: Monster): BigNum;
  /** Called after a step in which the orb has touched monsters. */
  afterHits?(orb: Orb): void;
  /** Called after each full turn around the cannon. */
  afterTurn?(orb: Orb): void;
}

const ORB_KINDS: readonly OrbKind[] = [
  { damageFactor: (orbs) => orbs },
  {
    onHit: ({ damage, count }, monster) => (monster.hasAnyBuff() ? NumMath.multi(damage, 1.5 * count + 1) : damage),
  },
  {
    onHit({ damage }, monster) {
      monster.addBuff(SLOW);
      return damage;
    },
  },
  {
    onHit({ damage }, monster) {
      monster.regeneration = Math.max(0, monster.regeneration - 0.01);
      return damage;
    },
  },
  {
    afterTurn(orb) {
      if (orb.hitList.length > 0) return;
      orb.emptyTurns++;
      orb.setBonus(0.2 * orb.emptyTurns);
    },
  },
  {
    afterHits(orb) {
      const gain = 0.05 * orb.hitList.length;
      for (const other of orb.battle.shots.list) if (belongsTo(other, orb.cannon)) other.addBonus(gain);
    },
  },
];

/** An orb that circles its cannon and hits each monster it touches, but only once per turn. */
export class Orb extends BaseShot {
  readonly kind = 'orb';
  angle = 0;
  cannon!: Cannon;
  type!: OrbKind;
  /** Number of orbs in the ring. */
  count = 0;
  damage!: BigNum;
  baseDamage!: BigNum;
  /** Position in the ring and rotation per step, in degrees. */
  startAngle = 0;
  turnPerStep = 0;
  /** Number of steps for a full turn. */
  roundTime = 0;
  readonly hitList: Monster[] = [];
  /** Number of turns without a hit during this wave. */
  emptyTurns = 0;
  /** Damage gained during this wave, as a share of the original damage. */
  bonus = 0;

  step(): void {
    this.move();
    if (this.touchMonsters()) this.type.afterHits?.(this);
    this.time++;
    if (this.time % this.roundTime > 0) return;
    this.type.afterTurn?.(this);
    this.hitList.length = 0;
  }

  move(): void {
    this.angle = this.startAngle + this.time * this.turnPerStep;
    const angle = (this.angle * Math.PI) / 180;
    const { cellSize } = this.battle.field;
    this.x = this.cannon.px + cellSize * Math.cos(angle);
    this.y = this.cannon.py + cellSize * Math.sin(angle);
  }

  private touchMonsters(): boolean {
    const monsters = this.battle.wave.monstersJs;
    const { x, y } = this;
    const limit = HIT_DISTANCE * this.scale;
    let touched = false;
    for (let i = 0; i < monsters.length; i++) {
      const monster = monsters[i];
      const dx = monster.x - x;
      if (dx >= limit || dx <= -limit) continue;
      const dy = monster.y - y;
      if (dy >= limit || dy <= -limit || monster.die || this.hitList.includes(monster)) continue;
      this.hit(monster);
      touched = true;
    }
    return touched;
  }

  private hit(monster: Monster): void {
    const { cannon, damage } = this;
    const plain = this.type.onHit?.(this, monster) ?? damage;
    const crit = this.battle.random() < cannon.critRate;
    const dealt = crit ? NumMath.multi(damage, cannon.critical) : plain;
    monster.hit(dealt, undefined, crit, this.look < ORB_KINDS.length ? 0 : 1);
    if (!monster.die) this.hitList.push(monster);
  }

  setBonus(share: number): void {
    this.damage = NumMath.multi(this.baseDamage, 1 + share);
  }

  /** Increases the damage until the limit is reached. The last increase may exceed it. */
  addBonus(share: number): void {
    if (this.bonus >= 2 * this.count) return;
    this.bonus += share;
    this.setBonus(this.bonus);
  }

  reset(): void {
    this.hitList.length = 0;
    this.emptyTurns = 0;
    this.bonus = 0;
    this.damage = this.baseDamage;
  }
}

const belongsTo = (shot: unknown, cell: MapCell): shot is Orb => shot instanceof Orb && shot.cannon === cell;

/** Returns the rotation of a ring of orbs per step, in degrees. Larger rings turn faster. */
export function orbTurnPerStep(orbs: number): number {
  if (orbs < 5) return 1.2;
  if (orbs < 9) return 1.8;
  return orbs < 12 ? 2.4 : 3;
}

/** Replaces the ring of orbs around a cannon with the one from its saved record. */
export function setOrbs(battle: Battle, cannon: Cannon): void {
  removeOrbs(battle, cannon);
  if (battle.fight?.levelsOnly || battle.env.editing) return;
  const ring = getPaoFQByStr(starDetail(cannon.d)?.fq);
  if (!ring) return;
  const orbs = Math.min(ring.lv, MAX_ORBS);
  const type = ORB_KINDS[ring.id % ORB_KINDS.length];
  const matches = ring.id < ORB_KINDS.length === (cannon.type === 1);
  const damage = NumMath.multi(cannon.baseDamage, (matches ? 2 : 1) * (type.damageFactor?.(orbs) ?? 1));
  for (let i = 0; i < orbs; i++) {
    const orb = launch(battle, Orb);
    orb.cannon = cannon;
    orb.look = ring.id;
    orb.type = type;
    orb.count = orbs;
    orb.scale = ORB_SCALE * battle.field.scale;
    orb.startAngle = (360 / orbs) * i;
    orb.turnPerStep = orbTurnPerStep(orbs);
    orb.roundTime = Math.round(360 / orb.turnPerStep);
    orb.baseDamage = damage;
    orb.reset();
    orb.move();
  }
}

export function removeOrbs(battle: Battle, cell: MapCell): void {
  const { list } = battle.shots;
  for (let i = list.length - 1; i >= 0; i--) {
    const shot = list[i];
    if (belongsTo(shot, cell)) retire(battle, shot);
  }
}

/** Resets everything that the orbs of a cannon have gained during the last wave. */
export function refreshOrbs(battle: Battle, cell: MapCell): void {
  for (const shot of battle.shots.list) if (belongsTo(shot, cell)) shot.reset();
}
