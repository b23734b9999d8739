import type { Monster } from '../../battle/core/model.ts';
import { BOSS_WIDTH, DEATH_TIME, MONSTER_WIDTH } from '../../data/fieldSizes.ts';
import { STOPS } from '../../data/marks.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { MonsterSigns } from './monsterSigns.ts';

/** Its picture in the middle of each of its four steps, and how high it hops. One round takes it a part of a cell. */
const WALK = [
  { wide: 1, high: 1, hop: 0 },
  { wide: 1.06, high: 0.94, hop: 0 },
  { wide: 1, high: 1, hop: 0 },
  { wide: 0.96, high: 1.05, hop: 4 },
] as const;
const STRIDE = 0.3;

/** Where a hit throws the body, in steps of 3 ticks; times the force of the hit. */
const SHAKE = [
  [5, 7],
  [-6, -5],
  [-10, 8],
  [4, -6],
  [0, 0],
] as const;
const SHAKE_STEP = 3;

/** Ticks from the portal to its full size. */
const ARRIVAL = 14;
/** A boss bursts out larger than it is, and comes down with all its weight. In ticks. */
const BURST = { rises: 12, lands: 22, size: 1.55 };
/** A boss that falls loses its air like a balloon, and bursts after this share of its fall: just when that is heard. */
const BURSTS = 0.7;
/** Escape: it waits, swells, then shrinks to nothing. Shares of the whole. */
const SWELL = [0.33, 0.78] as const;

/** Smaller differences of height don't put one in front of another. */
const LOWER = 8;

const HURT = 0xff9c9c;
const TARGET = 0xff2a3d;

const backOut = (share: number): number => 1 + 2.7 * (share - 1) ** 3 + 1.7 * (share - 1) ** 2;

/** What shows of a monster. */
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
  /** Takes the hits before the hit points do, and how large it was. */
  shield?: number;
  fullShield?: number;
};

/** A monster on the screen: its shadow, its body that walks, and the signs above. */
export class MonsterView extends Node {
  private readonly _shadow = this.add(new Sprite('fx/shadow'));
  /** Around its feet, and an arrow above it: the player has pointed at it. */
  private readonly _target = this.add(new Sprite('fx/ring'));
  private readonly _body = this.add(new Sprite());
  private readonly _signs = new MonsterSigns(this);
  private readonly _arrow = this.add(new Sprite('mark/focus'));
  /** Feet and head over the middle of the road. */
  private _foot = 0;
  private _head = 0;
  private _shakeTime = 0;
  private _shakeForce = 0;
  private _ticks = 0;
  private _size = 1;
  private _large = 1;
  private _burstAt = 0;

  constructor() {
    super();
    this._body.anchorY = 0;
    this._target.tint = TARGET;
    this._arrow.scale = 1.4;
    this.opacity = 0;
  }

  /** Another monster takes the picture over; `size` is the scale of the field, `large` that of its boss. */
  take(monster: MonsterLook, size: number, large: number): void {
    const { look, isBoss } = monster;
    const width = isBoss ? BOSS_WIDTH : MONSTER_WIDTH;
    this._size = size;
    this.width = width * size;
    this._body.picture = `monster/${look}`;
    this._foot = isBoss ? -56 : -46;
    this._large = isBoss ? large : 1;
    this._head = this._foot + this._large * this._body.height;
    this._body.opacity = 255;
    this._shadow.opacity = 255;
    this._shadow.width = width * 0.95;
    this._shadow.height = width * 0.24;
    this._shadow.y = this._foot + 8;
    this._target.width = width * 1.4;
    this._target.height = width * 0.56;
    this._target.y = this._foot + 10;
    this._signs.take(monster.hpPer, width, this._head, size);
    this._shakeTime = 0;
    this._ticks = 0;
    this._burstAt = 0;
    this.opacity = 255;
  }

  release(): void {
    this.opacity = 0;
  }

  /** Bar and mark show. */
  get clear(): boolean {
    return this._signs.clear;
  }
  set clear(clear: boolean) {
    this._signs.clear = clear;
  }

  /** The moment in which a boss sets foot on the field. */
  get lands(): boolean {
    return this._ticks === BURST.lands;
  }

  /** The moment in which a fallen boss bursts. */
  get bursts(): boolean {
    return this._burstAt > 0 && this._burstAt === this._ticks;
  }

  /** Whether another one that stands lower would be hidden by it. */
  hides(other: MonsterView): boolean {
    const below = this.y - other.y;
    if (below <= LOWER) return false;
    const reach = (this.width + other.width) / 2;
    return below < reach && Math.abs(this.x - other.x) < reach;
  }

  hurt(force: number): void {
    if (this._shakeTime > 0 && force < this._shakeForce) return;
    this._shakeForce = force;
    this._shakeTime = 1;
  }

  /** `escaped` is how much of its escape lies behind. */
  draw(monster: MonsterLook, cellSize: number, escaped: number): void {
    this._ticks++;
    this.place(monster.x, monster.y);
    this.scale = this._size * this._presence(monster, escaped);
    if (monster.die && !monster.win) {
      const share = monster.time / DEATH_TIME;
      if (monster.isBoss) this._deflate(share, monster.facing);
      else this._fall(share);
      this._signs.hide();
      this._showFocus(false);
      return;
    }
    this._walk(monster, cellSize);
    this._signs.draw(monster);
    this._showFocus(monster.focused);
  }

  private _showFocus(focused: boolean): void {
    this._target.opacity = focused ? 255 : 0;
    this._arrow.opacity = focused ? 255 : 0;
    if (!focused) return;
    const beat = Math.sin(this._ticks / 8);
    this._target.scale = 1 + 0.08 * beat;
    this._arrow.y = this._head + 34 + 5 * beat;
  }

  /** It grows out of its portal, and swells and vanishes when it has got through. */
  private _presence(monster: MonsterLook, escaped: number): number {
    if (monster.win) {
      const [swells, shrinks] = SWELL;
      if (escaped < swells) return 1;
      if (escaped < shrinks) return 1 + (0.5 * (escaped - swells)) / (shrinks - swells);
      return Math.max(0, (1.5 * (1 - escaped)) / (1 - shrinks));
    }
    const { rises, lands, size } = BURST;
    if (!monster.isBoss) return this._ticks < ARRIVAL ? Math.max(0.1, backOut(this._ticks / ARRIVAL)) : 1;
    if (this._ticks < rises) return size * Math.sin((this._ticks / rises) * (Math.PI / 2));
    return this._ticks < lands ? size - (size - 1) * ((this._ticks - rises) / (lands - rises)) ** 2 : 1;
  }

  private _walk(monster: MonsterLook, cellSize: number): void {
    const way = monster.roadLong / (cellSize * STRIDE);
    const stands = (monster.marks & STOPS) !== 0 || monster.win;
    const at = stands ? 0 : (way - Math.floor(way)) * WALK.length;
    const from = WALK[Math.floor(at) % WALK.length];
    const to = WALK[(Math.floor(at) + 1) % WALK.length];
    const share = at % 1;
    const body = this._body;
    body.scaleX = this._large * monster.facing * (from.wide + (to.wide - from.wide) * share);
    body.scaleY = this._large * (from.high + (to.high - from.high) * share);
    let x = 0;
    let y = this._foot + from.hop + (to.hop - from.hop) * share;
    if (this._shakeTime > 0) {
      const step = SHAKE[Math.floor(this._shakeTime / SHAKE_STEP)];
      if (step) {
        x = step[0] * this._shakeForce;
        y += step[1] * this._shakeForce;
        this._shakeTime++;
      } else this._shakeTime = 0;
    }
    body.place(x, y);
    body.tint = this._shakeTime > 0 && this._shakeTime < 2 * SHAKE_STEP ? HURT : this._signs.tint;
  }

  /** Struck down, it sinks into itself; the clouds that hide that are not its own. */
  private _fall(share: number): void {
    const left = Math.max(0, 1 - 2.5 * share);
    this._body.scaleY = this._large * left;
    this._body.opacity = 255 * left;
    this._shadow.opacity = 255 * left;
  }

  private _deflate(share: number, facing: number): void {
    const body = this._body;
    if (share >= BURSTS) {
      this._burstAt ||= this._ticks;
      body.opacity = 0;
      this._shadow.opacity = 0;
      return;
    }
    const air = share / BURSTS;
    const flutter = 0.14 * Math.sin(this._ticks * 1.9);
    body.scaleX = this._large * facing * (1 + 0.3 * air + flutter);
    body.scaleY = this._large * (1 - 0.25 * air - flutter);
    body.place(9 * Math.sin(this._ticks * 1.3), this._foot);
    body.tint = HURT;
  }
}
