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
  readonly #shadow = this.add(new Sprite('fx/shadow'));
  /** Around its feet, and an arrow above it: the player has pointed at it. */
  readonly #target = this.add(new Sprite('fx/ring'));
  readonly #body = this.add(new Sprite());
  readonly #signs = new MonsterSigns(this);
  readonly #arrow = this.add(new Sprite('mark/focus'));
  /** Feet and head over the middle of the road. */
  #foot = 0;
  #head = 0;
  #shakeTime = 0;
  #shakeForce = 0;
  #ticks = 0;
  #size = 1;
  #large = 1;
  #burstAt = 0;

  constructor() {
    super();
    this.#body.anchorY = 0;
    this.#target.tint = TARGET;
    this.#arrow.scale = 1.4;
    this.opacity = 0;
  }

  /** Another monster takes the picture over; `size` is the scale of the field, `large` that of its boss. */
  take(monster: MonsterLook, size: number, large: number): void {
    const { look, isBoss } = monster;
    const width = isBoss ? BOSS_WIDTH : MONSTER_WIDTH;
    this.#size = size;
    this.width = width * size;
    this.#body.picture = `monster/${look}`;
    this.#foot = isBoss ? -56 : -46;
    this.#large = isBoss ? large : 1;
    this.#head = this.#foot + this.#large * this.#body.height;
    this.#body.opacity = 255;
    this.#shadow.opacity = 255;
    this.#shadow.width = width * 0.95;
    this.#shadow.height = width * 0.24;
    this.#shadow.y = this.#foot + 8;
    this.#target.width = width * 1.4;
    this.#target.height = width * 0.56;
    this.#target.y = this.#foot + 10;
    this.#signs.take(monster.hpPer, width, this.#head, size);
    this.#shakeTime = 0;
    this.#ticks = 0;
    this.#burstAt = 0;
    this.opacity = 255;
  }

  release(): void {
    this.opacity = 0;
  }

  /** Bar and mark show. */
  get clear(): boolean {
    return this.#signs.clear;
  }
  set clear(clear: boolean) {
    this.#signs.clear = clear;
  }

  /** The moment in which a boss sets foot on the field. */
  get lands(): boolean {
    return this.#ticks === BURST.lands;
  }

  /** The moment in which a fallen boss bursts. */
  get bursts(): boolean {
    return this.#burstAt > 0 && this.#burstAt === this.#ticks;
  }

  /** Whether another one that stands lower would be hidden by it. */
  hides(other: MonsterView): boolean {
    const below = this.y - other.y;
    if (below <= LOWER) return false;
    const reach = (this.width + other.width) / 2;
    return below < reach && Math.abs(this.x - other.x) < reach;
  }

  hurt(force: number): void {
    if (this.#shakeTime > 0 && force < this.#shakeForce) return;
    this.#shakeForce = force;
    this.#shakeTime = 1;
  }

  /** `escaped` is how much of its escape lies behind. */
  draw(monster: MonsterLook, cellSize: number, escaped: number): void {
    this.#ticks++;
    this.place(monster.x, monster.y);
    this.scale = this.#size * this.#presence(monster, escaped);
    if (monster.die && !monster.win) {
      const share = monster.time / DEATH_TIME;
      if (monster.isBoss) this.#deflate(share, monster.facing);
      else this.#fall(share);
      this.#signs.hide();
      this.#showFocus(false);
      return;
    }
    this.#walk(monster, cellSize);
    this.#signs.draw(monster);
    this.#showFocus(monster.focused);
  }

  #showFocus(focused: boolean): void {
    this.#target.opacity = focused ? 255 : 0;
    this.#arrow.opacity = focused ? 255 : 0;
    if (!focused) return;
    const beat = Math.sin(this.#ticks / 8);
    this.#target.scale = 1 + 0.08 * beat;
    this.#arrow.y = this.#head + 34 + 5 * beat;
  }

  /** It grows out of its portal, and swells and vanishes when it has got through. */
  #presence(monster: MonsterLook, escaped: number): number {
    if (monster.win) {
      const [swells, shrinks] = SWELL;
      if (escaped < swells) return 1;
      if (escaped < shrinks) return 1 + (0.5 * (escaped - swells)) / (shrinks - swells);
      return Math.max(0, (1.5 * (1 - escaped)) / (1 - shrinks));
    }
    const { rises, lands, size } = BURST;
    if (!monster.isBoss) return this.#ticks < ARRIVAL ? Math.max(0.1, backOut(this.#ticks / ARRIVAL)) : 1;
    if (this.#ticks < rises) return size * Math.sin((this.#ticks / rises) * (Math.PI / 2));
    return this.#ticks < lands ? size - (size - 1) * ((this.#ticks - rises) / (lands - rises)) ** 2 : 1;
  }

  #walk(monster: MonsterLook, cellSize: number): void {
    const way = monster.roadLong / (cellSize * STRIDE);
    const stands = (monster.marks & STOPS) !== 0 || monster.win;
    const at = stands ? 0 : (way - Math.floor(way)) * WALK.length;
    const from = WALK[Math.floor(at) % WALK.length];
    const to = WALK[(Math.floor(at) + 1) % WALK.length];
    const share = at % 1;
    const body = this.#body;
    body.scaleX = this.#large * monster.facing * (from.wide + (to.wide - from.wide) * share);
    body.scaleY = this.#large * (from.high + (to.high - from.high) * share);
    let x = 0;
    let y = this.#foot + from.hop + (to.hop - from.hop) * share;
    if (this.#shakeTime > 0) {
      const step = SHAKE[Math.floor(this.#shakeTime / SHAKE_STEP)];
      if (step) {
        x = step[0] * this.#shakeForce;
        y += step[1] * this.#shakeForce;
        this.#shakeTime++;
      } else this.#shakeTime = 0;
    }
    body.place(x, y);
    body.tint = this.#shakeTime > 0 && this.#shakeTime < 2 * SHAKE_STEP ? HURT : this.#signs.tint;
  }

  /** Struck down, it sinks into itself; the clouds that hide that are not its own. */
  #fall(share: number): void {
    const left = Math.max(0, 1 - 2.5 * share);
    this.#body.scaleY = this.#large * left;
    this.#body.opacity = 255 * left;
    this.#shadow.opacity = 255 * left;
  }

  #deflate(share: number, facing: number): void {
    const body = this.#body;
    if (share >= BURSTS) {
      this.#burstAt ||= this.#ticks;
      body.opacity = 0;
      this.#shadow.opacity = 0;
      return;
    }
    const air = share / BURSTS;
    const flutter = 0.14 * Math.sin(this.#ticks * 1.9);
    body.scaleX = this.#large * facing * (1 + 0.3 * air + flutter);
    body.scaleY = this.#large * (1 - 0.25 * air - flutter);
    body.place(9 * Math.sin(this.#ticks * 1.3), this.#foot);
    body.tint = HURT;
  }
}
