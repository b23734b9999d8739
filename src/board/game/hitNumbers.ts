import { Digits } from '../../engine/digits.ts';
import { Node, type Point } from '../../engine/node.ts';
import { hex, INK } from '../../ui/style.ts';
import { CLIMB, FORMS, type HitForm, pose } from './hitForms.ts';

/** Letters are painted this large, and shown smaller. */
const PAINTED = 40;
const UNIT = 26 / PAINTED;
/** On the smallest fields they stay large enough to read. */
const LEAST_SCALE = 0.64;

/** So many damage numbers fly at a time. */
const MOST = 14;
/** Those that come within so many ticks stand side by side; more than three at a place say nothing new. */
const SOON = 16;
const BESIDE = [0, 1, -1];
const NEAR = 60;

interface Flying {
  digits: Digits;
  /** Where its letters go back to. */
  free: Digits[];
  form: HitForm;
  scale: number;
  width: number;
  x: number;
  y: number;
  /** In ticks. */
  age: number;
}

/** Dark letters are lined in white, light ones in ink. */
function isDark(colour: number): boolean {
  const [red, green, blue] = [colour >> 16, (colour >> 8) & 255, colour & 255];
  return 0.3 * red + 0.59 * green + 0.11 * blue < 110;
}

const LIGHT = { size: PAINTED, colour: '#FFFFFF', stroke: INK };
const dark = (colour: number) => ({
  size: PAINTED,
  colour: colour ? hex(colour) : INK,
  stroke: '#FFFFFF',
  strokeWidth: 0.22,
});

/** Numbers of one layer that rest until they are needed; they stay on the screen without letters. */
class Rest {
  readonly node: Node;
  readonly #byColour = new Map<number, Digits[]>();

  constructor(node: Node) {
    this.node = node;
  }

  /** All light colours share the white letters and are tinted. */
  of(colour: number): Digits[] {
    const key = isDark(colour) ? colour : -1;
    const free = this.#byColour.get(key) ?? [];
    this.#byColour.set(key, free);
    return free;
  }

  get(colour: number): Digits {
    const resting = this.of(colour).pop();
    if (resting) return resting;
    const digits = this.node.add(new Digits('', isDark(colour) ? dark(colour) : LIGHT));
    digits.anchorY = 0;
    return digits;
  }
}

/** Numbers that fly over the page: damage, and what counters gain. They are moved here, a few fields each a tick. */
export class HitNumbers {
  readonly #layer: Node;
  readonly #plain: Rest;
  readonly #crit: Rest;
  readonly #flying: Flying[] = [];
  /** Damage stays below this height, so that it never hides what stands above the field. */
  ceiling = Number.POSITIVE_INFINITY;
  /** Of the screen. */
  width = Number.POSITIVE_INFINITY;

  constructor(layer: Node) {
    this.#layer = layer;
    this.#plain = new Rest(layer.add(new Node('plain')));
    this.#crit = new Rest(layer.add(new Node('crit')));
  }

  get count(): number {
    return this.#flying.length;
  }

  /** `at` is where its lower edge starts, in the page's or the given parent's coordinates. */
  show(text: string, at: Point, colour = 0xffffff, form: HitForm = 'plain', scale = 1, parent?: Node): void {
    const size = UNIT * Math.max(scale, LEAST_SCALE);
    const rest = form === 'crit' ? this.#crit : this.#plain;
    const digits = rest.get(colour);
    digits.text = text;
    const width = digits.width * size * FORMS[form].wide;
    let { x, y } = at;
    if (form !== 'stretch') {
      y = Math.min(y, this.ceiling - CLIMB - FORMS[form].heights * PAINTED * size);
      const free = this.#roomAt(x, y, width);
      if (free === undefined) {
        digits.text = '';
        rest.of(colour).push(digits);
        return;
      }
      // Whole also beside the edge of the screen.
      const reach = (this.width - width) / 2;
      x = Math.max(-reach, Math.min(reach, free));
    }
    if (parent && parent !== this.#layer) parent.add(digits);
    else if (digits.parent !== rest.node) rest.node.add(digits);
    if (!isDark(colour)) digits.tint = colour;
    const one = { digits, free: rest.of(colour), form, scale: size, width, x, y, age: 0 };
    this.#flying.push(one);
    this.#place(one);
  }

  /** The nearest free place beside a point; none in a crowd. A full field lets its oldest number go. */
  #roomAt(x: number, y: number, width: number): number | undefined {
    const damage = this.#flying.filter(({ form }) => form !== 'stretch');
    if (damage.length >= MOST) {
      const oldest = damage.find(({ age }) => age < Number.POSITIVE_INFINITY);
      if (!oldest || oldest.age < SOON) return undefined;
      oldest.age = Number.POSITIVE_INFINITY;
    }
    const isFree = (place: number) =>
      damage.every(
        (other) =>
          other.age > SOON || Math.abs(other.y - y) > NEAR || Math.abs(other.x - place) >= (other.width + width) / 2,
      );
    return BESIDE.map((side) => x + side * width).find(isFree);
  }

  #place({ digits, form, scale, x, y, age }: Flying): void {
    FORMS[form].move(age, PAINTED * scale);
    digits.place(x, y + pose.y);
    digits.scaleX = pose.scaleX * scale;
    digits.scaleY = pose.scaleY * scale;
    digits.opacity = 255 * pose.opacity;
  }

  update(): void {
    let kept = 0;
    for (const one of this.#flying) {
      one.age++;
      if (one.age < FORMS[one.form].life) {
        this.#place(one);
        this.#flying[kept++] = one;
      } else {
        one.digits.text = '';
        one.free.push(one.digits);
      }
    }
    this.#flying.length = kept;
  }
}
