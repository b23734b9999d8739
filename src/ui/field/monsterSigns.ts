import { MARK } from '../../data/marks.ts';
import type { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { HpBar } from './hpBar.ts';
import type { MonsterLook } from './monsterView.ts';

/** Status marks, the weightiest first, and the colour that a status gives the body. */
const MARKS: readonly (readonly [bits: number, picture: string, tint?: number])[] = [
  [MARK.freeze, 'mark/freeze', 0xaee0ff],
  [MARK.lock, 'mark/lock'],
  [MARK.mabi, 'mark/mabi', 0xfff08a],
  [MARK.biaoji, 'mark/biaoji'],
  [MARK.poison, 'mark/poison', 0xd2ffa8],
  [MARK.slow, 'mark/slow'],
  [MARK.burn, 'mark/burn', 0xffc9a3],
  [MARK.fire, 'mark/fire'],
  [MARK.xi, 'mark/xi'],
];
/** At least so large on the screen, however small the field. */
const MARK_SIZE = 0.66;
/** Ticks that a mark stays at least, however fast the states change. */
const MARK_TIME = 24;

/** Ticks in which bar and mark come and go when somebody else steps in front. */
const FADE = 10;

const WHITE = 0xffffff;

/** What stands over a monster: its hit points, and the mark of what befell it. */
export class MonsterSigns {
  /** They show: they aren't lost in those of somebody ahead. */
  clear = true;
  /** What its state makes of the body's colour. */
  tint = WHITE;
  readonly #bar: HpBar;
  readonly #mark: Sprite;
  #clearness = 1;
  #shielded = false;
  #shownMarks = -1;
  #markedAt = 0;
  #ticks = 0;

  constructor(monster: Node) {
    this.#bar = monster.add(new HpBar(14));
    this.#mark = monster.add(new Sprite());
  }

  /** For another monster: its width, the height of its head, and the scale of the field. */
  take(hpPer: number, width: number, head: number, size: number): void {
    this.#bar.length = width;
    this.#bar.y = head + 6;
    this.#bar.reset(hpPer);
    this.#mark.place(-width / 2, this.#bar.y);
    this.#mark.scale = Math.max(0.8, MARK_SIZE / size);
    this.#mark.opacity = 255;
    this.clear = true;
    this.#clearness = 1;
    this.#ticks = 0;
    this.#showMark(0);
  }

  /** Once a tick. */
  draw(monster: MonsterLook): void {
    this.#ticks++;
    this.#showHp(monster);
    this.#makeClear();
    if (monster.marks !== this.#shownMarks && this.#ticks >= this.#markedAt + MARK_TIME) this.#showMark(monster.marks);
  }

  hide(): void {
    this.#bar.opacity = 0;
    if (this.#shownMarks !== 0) this.#showMark(0);
  }

  #showHp({ hpPer, hpTime, shield = 0, fullShield = 1 }: MonsterLook): void {
    const shielded = shield > 0;
    if (shielded !== this.#shielded) {
      this.#shielded = shielded;
      this.#bar.shielded = shielded;
      this.#bar.reset(hpPer);
    }
    if (shielded) {
      this.#bar.opacity = 255;
      this.#bar.follow(shield / fullShield);
      return;
    }
    this.#bar.opacity = hpTime > 20 ? 255 : 12.75 * hpTime;
    if (hpTime > 0) this.#bar.follow(hpPer);
    else this.#bar.reset(hpPer);
  }

  /** After the bar has got its own opacity. */
  #makeClear(): void {
    const goal = this.clear ? 1 : 0;
    if (this.#clearness !== goal) {
      this.#clearness += Math.max(-1 / FADE, Math.min(1 / FADE, goal - this.#clearness));
      this.#mark.opacity = 255 * this.#clearness;
    }
    if (this.#clearness < 1) this.#bar.opacity *= this.#clearness;
  }

  /** One mark tells the state; the body's colour may tell another. */
  #showMark(marks: number): void {
    this.#shownMarks = marks;
    this.#markedAt = this.#ticks;
    let picture = '';
    let colour: number | undefined;
    for (const [bits, sign, tint] of MARKS) {
      if ((marks & bits) === 0) continue;
      picture ||= sign;
      colour ??= tint;
    }
    this.tint = colour ?? WHITE;
    this.#mark.picture = picture;
  }
}
