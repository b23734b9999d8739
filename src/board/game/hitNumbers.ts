import { Digits } from '../../engine/digits.ts';
import type { Node, Point } from '../../engine/node.ts';
import { INK } from '../../ui/style.ts';

/** Letters are painted this large; the forms scale them from `UNIT`. */
const PAINTED = 40;
const UNIT = 26 / PAINTED;

/** Numbers on the field at a time, and how near in place and time a further one counts as said already. */
const MOST = 22;
const NEAR = 44;
const SOON = 12;

/** On the smallest fields the letters stay large enough to read. */
const LEAST_SCALE = 0.72;

export type HitForm = 'plain' | 'crit' | 'stretch';

interface Flying {
  digits: Digits;
  colour: number;
  form: HitForm;
  scale: number;
  x: number;
  y: number;
  /** In ticks. */
  age: number;
}

const between = (age: number, from: number, to: number): number => Math.min(1, Math.max(0, (age - from) / (to - from)));

interface Pose {
  scaleX: number;
  scaleY: number;
  y: number;
  opacity: number;
}

const pose: Pose = { scaleX: 1, scaleY: 1, y: 0, opacity: 1 };

/** How the forms move: size, height above their place and opacity by age, 60 ticks a second. */
const FORMS: Record<HitForm, { life: number; move(age: number, height: number): void }> = {
  /** Shoots up like a spring and settles above. */
  plain: {
    life: 57,
    move(age, height) {
      const stretched = age < 9 ? 1 + between(age, 0, 9) : 2 - between(age, 9, 15);
      pose.scaleX = 1.2;
      pose.scaleY = 1.2 * stretched;
      // Once stretched it hangs by its upper edge.
      const rise = 20 * between(age, 9, 15) + 30 * between(age, 15, 45);
      pose.y = age < 9 ? 0 : height * 1.2 * (2 - stretched) + rise;
      pose.opacity = 1 - between(age, 45, 57);
    },
  },
  /** Bursts out twice as large. */
  crit: {
    life: 72,
    move(age) {
      const size = 1.6 * (age < 12 ? 2 * between(age, 0, 12) : 2 - between(age, 12, 24));
      pose.scaleX = size;
      pose.scaleY = size;
      pose.y = 20 * between(age, 0, 12) + 30 * between(age, 12, 60);
      pose.opacity = 1 - between(age, 60, 72);
    },
  },
  /** What a counter gained rises from it. */
  stretch: {
    life: 48,
    move(age) {
      pose.scaleX = 1;
      pose.scaleY = 1.5 - 0.5 * between(age, 0, 12);
      pose.y = 20 * between(age, 0, 6) + 30 * between(age, 6, 36);
      pose.opacity = 1 - between(age, 36, 48);
    },
  },
};

/** Dark letters are lined in white, light ones in ink. */
function isDark(colour: number): boolean {
  const [red, green, blue] = [colour >> 16, (colour >> 8) & 255, colour & 255];
  return 0.3 * red + 0.59 * green + 0.11 * blue < 110;
}

const hex = (colour: number): string => `#${(colour || 0x231f45).toString(16).padStart(6, '0')}`;

/** Numbers that fly over the page: damage, and what counters gain. They are moved here, a few fields each a tick. */
export class HitNumbers {
  readonly #layer: Node;
  readonly #flying: Flying[] = [];
  /** By colour; light ones share the white letters and are tinted. */
  readonly #free = new Map<number, Digits[]>();

  constructor(layer: Node) {
    this.#layer = layer;
  }

  get count(): number {
    return this.#flying.length;
  }

  show(text: string, at: Point, colour = 0xffffff, form: HitForm = 'plain', scale = 1, parent = this.#layer): void {
    if (form !== 'stretch' && this.#isCrowded(at, form)) return;
    const digits = this.#letters(colour);
    digits.text = text;
    digits.order = form === 'crit' ? 1 : 0;
    parent.add(digits);
    const size = UNIT * Math.max(scale, LEAST_SCALE);
    const one = { digits, colour, form, scale: size, x: at.x, y: at.y + 25 - (digits.height * size) / 2, age: 0 };
    this.#flying.push(one);
    this.#place(one);
  }

  /** A fresh number of the same kind at the same place says enough; a full field lets its oldest go. */
  #isCrowded(at: Point, form: HitForm): boolean {
    let shown = 0;
    let oldest = -1;
    for (let i = 0; i < this.#flying.length; i++) {
      const other = this.#flying[i]!;
      if (other.form === 'stretch') continue;
      if (other.form === form && other.age < SOON && Math.abs(other.x - at.x) < NEAR && Math.abs(other.y - at.y) < NEAR)
        return true;
      shown++;
      if (oldest < 0) oldest = i;
    }
    if (shown < MOST) return false;
    if (this.#flying[oldest]!.age < SOON) return true;
    this.#putBack(this.#flying.splice(oldest, 1)[0]!);
    return false;
  }

  #letters(colour: number): Digits {
    const own = isDark(colour);
    const free = this.#free.get(own ? colour : -1)?.pop();
    const style = own
      ? { size: PAINTED, colour: hex(colour), stroke: '#FFFFFF', strokeWidth: 0.22 }
      : { size: PAINTED, colour: '#FFFFFF', stroke: INK };
    const digits = free ?? new Digits('', style);
    if (!own) digits.tint = colour;
    digits.anchorY = 0;
    return digits;
  }

  #putBack({ digits, colour }: Flying): void {
    digits.remove();
    const key = isDark(colour) ? colour : -1;
    const free = this.#free.get(key);
    if (free) free.push(digits);
    else this.#free.set(key, [digits]);
  }

  #place({ digits, form, scale, x, y, age }: Flying): void {
    FORMS[form].move(age, digits.height * scale);
    digits.place(x, y + pose.y);
    digits.scaleX = pose.scaleX * scale;
    digits.scaleY = pose.scaleY * scale;
    digits.opacity = 255 * pose.opacity;
  }

  update(): void {
    let kept = 0;
    for (const one of this.#flying) {
      one.age++;
      if (one.age >= FORMS[one.form].life) this.#putBack(one);
      else {
        this.#place(one);
        this.#flying[kept++] = one;
      }
    }
    this.#flying.length = kept;
  }
}
