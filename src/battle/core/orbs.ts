import { getPaoFQByStr } from '../../core/crystals.ts';
import { starDetail } from '../../core/kinds.ts';
import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import type { Cannon } from './gun.ts';
import type { Battle, Effect, MapCell, Monster } from './model.ts';
import { Flying, launch, retire } from './shots.ts';

/** Hit distance of an orb in x and in y, before its scale. */
const TOUCH = 30;
const SIZE = 0.8;
const MOST_ORBS = 12;

const SLOW: Effect = { type: 'slow', slow: 0.4, time: 180, id: 1001 };

/** Special effect of a kind of orb. Each kind exists as a light and as a shadow orb. */
interface OrbKind {
  /** Returns the damage factor for the number of orbs. */
  strength?(orbs: number): number;
  /** Called when the orb touches a monster. Returns the damage of the hit. */
  touch?(orb: Orb, monster: Monster): BigNum;
  /** Called after a step in which the orb has touched monsters. */
  touched?(orb: Orb): void;
  /** Called after each full turn around the cannon. */
  turned?(orb: Orb): void;
}

const KINDS: readonly OrbKind[] = [
  { strength: (orbs) => orbs },
  {
    touch: ({ damage, lv }, monster) => (monster.hasAnyBuff() ? NumMath.multi(damage, 1.5 * lv + 1) : damage),
  },
  {
    touch({ damage }, monster) {
      monster.addBuff(SLOW);
      return damage;
    },
  },
  {
    touch({ damage }, monster) {
      monster.huifu = Math.max(0, monster.huifu - 0.01);
      return damage;
    },
  },
  {
    turned(orb) {
      if (orb.hitList.length > 0) return;
      orb.emptyTurns++;
      orb.grow(0.2 * orb.emptyTurns);
    },
  },
  {
    touched(orb) {
      const gain = 0.05 * orb.hitList.length;
      for (const other of orb.battle.shots.list) if (belongsTo(other, orb.cannon)) other.gain(gain);
    },
  },
];

/** An orb that circles its cannon and hits each monster it touches, but only once per turn. */
export class Orb extends Flying {
  readonly kind = 'orb';
  angle = 0;
  cannon!: Cannon;
  type!: OrbKind;
  /** Number of orbs in the ring. */
  lv = 0;
  damage!: BigNum;
  oDamage!: BigNum;
  /** Position in the ring and rotation per step, in degrees. */
  place = 0;
  turn = 0;
  /** Number of steps for a full turn. */
  roundTime = 0;
  readonly hitList: Monster[] = [];
  /** Number of turns without a hit during this wave. */
  emptyTurns = 0;
  /** Damage gained during this wave, as a share of the original damage. */
  gained = 0;

  step(): void {
    this.move();
    if (this.touchMonsters()) this.type.touched?.(this);
    this.time++;
    if (this.time % this.roundTime > 0) return;
    this.type.turned?.(this);
    this.hitList.length = 0;
  }

  move(): void {
    this.angle = this.place + this.time * this.turn;
    const angle = (this.angle * Math.PI) / 180;
    const { cellSize } = this.battle.field;
    this.x = this.cannon.px + cellSize * Math.cos(angle);
    this.y = this.cannon.py + cellSize * Math.sin(angle);
  }

  private touchMonsters(): boolean {
    const monsters = this.battle.wave.monstersJs;
    const { x, y } = this;
    const limit = TOUCH * this.scale;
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
    const plain = this.type.touch?.(this, monster) ?? damage;
    const crit = this.battle.random() < cannon.critRate;
    const dealt = crit ? NumMath.multi(damage, cannon.critical) : plain;
    monster.hit(dealt, undefined, crit, this.look < KINDS.length ? 0 : 1);
    if (!monster.die) this.hitList.push(monster);
  }

  grow(share: number): void {
    this.damage = NumMath.multi(this.oDamage, 1 + share);
  }

  /** Increases the damage until the limit is reached. The last increase may exceed it. */
  gain(share: number): void {
    if (this.gained >= 2 * this.lv) return;
    this.gained += share;
    this.grow(this.gained);
  }

  refresh(): void {
    this.hitList.length = 0;
    this.emptyTurns = 0;
    this.gained = 0;
    this.damage = this.oDamage;
  }
}

const belongsTo = (shot: unknown, cell: MapCell): shot is Orb => shot instanceof Orb && shot.cannon === cell;

/** Returns the rotation per step, in degrees. Larger rings turn faster. */
const turnOf = (orbs: number): number => (orbs < 5 ? 1.2 : orbs < 9 ? 1.8 : orbs < 12 ? 2.4 : 3);

/** Replaces the ring of orbs around a cannon with the one from its saved record. */
export function setOrbs(battle: Battle, cannon: Cannon): void {
  removeOrbs(battle, cannon);
  if (battle.fight?.levelsOnly || battle.env.editing) return;
  const ring = getPaoFQByStr(starDetail(cannon.d)?.fq);
  if (!ring) return;
  const orbs = Math.min(ring.lv, MOST_ORBS);
  const type = KINDS[ring.id % KINDS.length];
  const matches = ring.id < KINDS.length === (cannon.type === 1);
  const damage = NumMath.multi(cannon.oDamage, (matches ? 2 : 1) * (type.strength?.(orbs) ?? 1));
  for (let i = 0; i < orbs; i++) {
    const orb = launch(battle, Orb);
    orb.cannon = cannon;
    orb.look = ring.id;
    orb.type = type;
    orb.lv = orbs;
    orb.scale = SIZE * battle.field.scale;
    orb.place = (360 / orbs) * i;
    orb.turn = turnOf(orbs);
    orb.roundTime = Math.round(360 / orb.turn);
    orb.oDamage = damage;
    orb.refresh();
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
  for (const shot of battle.shots.list) if (belongsTo(shot, cell)) shot.refresh();
}
