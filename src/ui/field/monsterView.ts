import type { Monster } from '../../battle/core/model.ts';
import { BOSS_WIDTH, DEATH_TIME, MONSTER_WIDTH } from '../../data/fieldSizes.ts';
import { STOPS } from '../../data/marks.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { EASE } from '../../engine/tween.ts';
import { MonsterSigns } from './monsterSigns.ts';

/** Width, height and hop of the body in the four key poses of the walk. One cycle covers STRIDE cells. */
const WALK = [
  { wide: 1, high: 1, hop: 0 },
  { wide: 1.06, high: 0.94, hop: 0 },
  { wide: 1, high: 1, hop: 0 },
  { wide: 0.96, high: 1.05, hop: 4 },
] as const;
const STRIDE = 0.3;

/** Offsets of the body after a hit, for SHAKE_TICKS ticks each. They are multiplied by the force of the hit. */
const SHAKE = [
  [5, 7],
  [-6, -5],
  [-10, 8],
  [4, -6],
  [0, 0],
] as const;
const SHAKE_TICKS = 3;

/** Number of ticks in which a monster grows to its full size in front of its portal. */
const ENTRANCE_TICKS = 14;
/** Entrance of a boss: it grows to `scale` until tick `jumpEnd`, then falls and lands in tick `landing`. */
const BOSS_ENTRANCE = { jumpEnd: 12, landing: 22, scale: 1.55 };
/** Share of the death animation after which a defeated boss bursts. It matches the sound of the burst. */
const BOSS_BURST_SHARE = 0.7;
/** Escape animation, as shares of its duration: the monster waits, then grows, then shrinks until it is gone. */
const ESCAPE = { grows: 0.33, shrinks: 0.78 };

/** Vertical distances up to this value don't affect the drawing order. */
const ORDER_TOLERANCE = 8;

const HURT_TINT = 0xff9c9c;
const TARGET_TINT = 0xff2a3d;

/** The fields of a monster that affect its picture. */
export type MonsterLook = Pick<
  Monster,
  | 'look'
  | 'isBoss'
  | 'x'
  | 'y'
  | 'facing'
  | 'hpPer'
  | 'hpTime'
  | 'roadLong'
  | 'die'
  | 'time'
  | 'marks'
  | 'focused'
  | 'win'
> & {
  /** Current and initial strength of a shield, which takes the damage before the hit points. */
  shield?: number;
  fullShield?: number;
};

/** A monster on the screen: its shadow, its walking body, and the signs above it. */
export class MonsterView extends Node {
  private readonly _shadow = this.add(new Sprite('fx/shadow'));
  /** Ring around the feet. Together with `_targetArrow` it marks the monster that the player has tapped. */
  private readonly _targetRing = this.add(new Sprite('fx/ring'));
  private readonly _body = this.add(new Sprite());
  private readonly _signs = new MonsterSigns(this);
  private readonly _targetArrow = this.add(new Sprite('mark/focus'));
  /** Height of feet and head relative to the middle of the road. */
  private _foot = 0;
  private _head = 0;
  private _shakeTime = 0;
  private _shakeForce = 0;
  private _ticks = 0;
  private _fieldScale = 1;
  private _bossScale = 1;
  private _burstTick = 0;

  constructor() {
    super();
    this._body.anchorY = 0;
    this._targetRing.tint = TARGET_TINT;
    this._targetArrow.scale = 1.4;
    this.opacity = 0;
  }

  /** Reuses this view for another monster. `bossScale` is the additional scale of bosses. */
  assign(monster: MonsterLook, fieldScale: number, bossScale: number): void {
    const { look, isBoss } = monster;
    const width = isBoss ? BOSS_WIDTH : MONSTER_WIDTH;
    this._fieldScale = fieldScale;
    this.width = width * fieldScale;
    this._body.picture = `monster/${look}`;
    this._foot = isBoss ? -56 : -46;
    this._bossScale = isBoss ? bossScale : 1;
    this._head = this._foot + this._bossScale * this._body.height;
    this._body.opacity = 255;
    this._shadow.opacity = 255;
    this._shadow.width = width * 0.95;
    this._shadow.height = width * 0.24;
    this._shadow.y = this._foot + 8;
    this._targetRing.width = width * 1.4;
    this._targetRing.height = width * 0.56;
    this._targetRing.y = this._foot + 10;
    this._signs.reset(monster.hpPer, width, this._head, fieldScale);
    this._shakeTime = 0;
    this._ticks = 0;
    this._burstTick = 0;
    this.opacity = 255;
  }

  release(): void {
    this.opacity = 0;
  }

  /** Whether health bar and status mark are visible. */
  get signsVisible(): boolean {
    return this._signs.visible;
  }
  set signsVisible(visible: boolean) {
    this._signs.visible = visible;
  }

  /** True in the tick in which a boss lands on the field. */
  get lands(): boolean {
    return this._ticks === BOSS_ENTRANCE.landing;
  }

  /** True in the tick in which a defeated boss bursts. */
  get bursts(): boolean {
    return this._burstTick > 0 && this._burstTick === this._ticks;
  }

  /** Returns whether this monster would cover another one that stands lower and belongs in front of it. */
  hides(other: MonsterView): boolean {
    const below = this.y - other.y;
    if (below <= ORDER_TOLERANCE) return false;
    const reach = (this.width + other.width) / 2;
    return below < reach && Math.abs(this.x - other.x) < reach;
  }

  shake(force: number): void {
    if (this._shakeTime > 0 && force < this._shakeForce) return;
    this._shakeForce = force;
    this._shakeTime = 1;
  }

  /** Draws one tick. `escaped` is the progress of the escape animation, from 0 to 1. */
  draw(monster: MonsterLook, cellSize: number, escaped: number): void {
    this._ticks++;
    this.place(monster.x, monster.y);
    this.scale = this._fieldScale * this._animationScale(monster, escaped);
    if (monster.die && !monster.win) {
      const share = monster.time / DEATH_TIME;
      if (monster.isBoss) this._deflate(share, monster.facing);
      else this._fall(share);
      this._signs.hide();
      this._showTarget(false);
      return;
    }
    this._walk(monster, cellSize);
    this._signs.draw(monster);
    this._showTarget(monster.focused);
  }

  private _showTarget(focused: boolean): void {
    this._targetRing.opacity = focused ? 255 : 0;
    this._targetArrow.opacity = focused ? 255 : 0;
    if (!focused) return;
    const beat = Math.sin(this._ticks / 8);
    this._targetRing.scale = 1 + 0.08 * beat;
    this._targetArrow.y = this._head + 34 + 5 * beat;
  }

  /** Returns the scale for entrance and escape; 1 at all other times. */
  private _animationScale(monster: MonsterLook, escaped: number): number {
    if (monster.win) {
      const { grows, shrinks } = ESCAPE;
      if (escaped < grows) return 1;
      if (escaped < shrinks) return 1 + (0.5 * (escaped - grows)) / (shrinks - grows);
      return Math.max(0, (1.5 * (1 - escaped)) / (1 - shrinks));
    }
    const ticks = this._ticks;
    if (!monster.isBoss) return ticks < ENTRANCE_TICKS ? Math.max(0.1, EASE.backOut(ticks / ENTRANCE_TICKS)) : 1;
    const { jumpEnd, landing, scale } = BOSS_ENTRANCE;
    if (ticks < jumpEnd) return scale * Math.sin((ticks / jumpEnd) * (Math.PI / 2));
    return ticks < landing ? scale - (scale - 1) * ((ticks - jumpEnd) / (landing - jumpEnd)) ** 2 : 1;
  }

  private _walk(monster: MonsterLook, cellSize: number): void {
    const cycles = monster.roadLong / (cellSize * STRIDE);
    const stands = (monster.marks & STOPS) !== 0 || monster.win;
    const pose = stands ? 0 : (cycles - Math.floor(cycles)) * WALK.length;
    const from = WALK[Math.floor(pose) % WALK.length];
    const to = WALK[(Math.floor(pose) + 1) % WALK.length];
    const share = pose % 1;
    const body = this._body;
    body.scaleX = this._bossScale * monster.facing * (from.wide + (to.wide - from.wide) * share);
    body.scaleY = this._bossScale * (from.high + (to.high - from.high) * share);
    let x = 0;
    let y = this._foot + from.hop + (to.hop - from.hop) * share;
    if (this._shakeTime > 0) {
      const step = SHAKE[Math.floor(this._shakeTime / SHAKE_TICKS)];
      if (step) {
        x = step[0] * this._shakeForce;
        y += step[1] * this._shakeForce;
        this._shakeTime++;
      } else this._shakeTime = 0;
    }
    body.place(x, y);
    body.tint = this._shakeTime > 0 && this._shakeTime < 2 * SHAKE_TICKS ? HURT_TINT : this._signs.tint;
  }

  /** Animates the death of an ordinary monster: it collapses behind clouds, which `MonsterLayer` draws. */
  private _fall(share: number): void {
    const left = Math.max(0, 1 - 2.5 * share);
    this._body.scaleY = this._bossScale * left;
    this._body.opacity = 255 * left;
    this._shadow.opacity = 255 * left;
  }

  /** Animates the death of a boss: it shrinks and flutters like a leaking balloon, then bursts. */
  private _deflate(share: number, facing: number): void {
    const body = this._body;
    if (share >= BOSS_BURST_SHARE) {
      this._burstTick ||= this._ticks;
      body.opacity = 0;
      this._shadow.opacity = 0;
      return;
    }
    const progress = share / BOSS_BURST_SHARE;
    const flutter = 0.14 * Math.sin(this._ticks * 1.9);
    body.scaleX = this._bossScale * facing * (1 + 0.3 * progress + flutter);
    body.scaleY = this._bossScale * (1 - 0.25 * progress - flutter);
    body.place(9 * Math.sin(this._ticks * 1.3), this._foot);
    body.tint = HURT_TINT;
  }
}
