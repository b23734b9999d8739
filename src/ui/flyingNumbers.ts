import { Digits } from '../engine/digits.ts';
import { Node, type Point } from '../engine/node.ts';
import { FORMS, type HitForm, pose } from './hitForms.ts';
import { hex, INK } from './style.ts';

/** Font size at which the digits are rendered. They are displayed smaller. */
const PAINTED = 40;
const UNIT = 26 / PAINTED;
/** Minimum scale, so that the numbers stay readable on small fields. */
const LEAST_SCALE = 0.64;

/** Maximum number of damage numbers at a time. */
const MOST = 6;
/** For this many ticks after a number has started, no other one starts within BESIDE of it. */
const SOON = 40;
const BESIDE = { x: 100, y: 60 };

interface Flying {
  digits: Digits;
  /** The pool that `digits` returns to. */
  free: Digits[];
  form: HitForm;
  scale: number;
  /** Where the number was requested. `x` and `y` are corrected so that it stays on the field. */
  from: Point;
  x: number;
  y: number;
  /** In ticks. Infinity removes the number in the next tick. */
  age: number;
}

const within = (value: number, least: number, most: number): number => Math.max(least, Math.min(most, value));

/** Dark numbers get a white outline, light ones a dark outline. */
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

/** A pool of numbers in one layer. Unused ones stay there without text, which is cheaper than removing them. */
class DigitsPool {
  readonly node: Node;
  readonly #byColour = new Map<number, Digits[]>();

  constructor(node: Node) {
    this.node = node;
  }

  /** Returns the unused numbers for a colour. All light colours share white digits, which are tinted. */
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

/** Numbers that fly over the page: damage, and amounts that a counter gains. `update` moves them, without tweens. */
export class FlyingNumbers {
  readonly #layer: Node;
  readonly #plain: DigitsPool;
  readonly #crit: DigitsPool;
  readonly #flying: Flying[] = [];

  constructor(layer: Node) {
    this.#layer = layer;
    this.#plain = new DigitsPool(layer.add(new Node('plain')));
    this.#crit = new DigitsPool(layer.add(new Node('crit')));
  }

  get count(): number {
    return this.#flying.length;
  }

  /**
   * Shows a number whose lower edge starts at `at`, in the coordinates of the page or of `parent`. With `field` it
   * takes the scale of the field, stays inside it, and is left out when there are too many.
   */
  show(text: string, at: Point, colour = 0xffffff, form: HitForm = 'plain', field?: Node, parent?: Node): void {
    if (field && !this.#findsRoom(at, form)) return;
    const middle = field?.toWorld();
    const size = field ? field.toWorld({ x: 1, y: 0 }).x - middle!.x : 1;
    const scale = UNIT * Math.max(size, LEAST_SCALE);
    const rest = form === 'crit' ? this.#crit : this.#plain;
    const digits = rest.get(colour);
    digits.text = text;
    let { x, y } = at;
    if (field && middle) {
      const { widest, top } = FORMS[form];
      const reachX = (field.width * size - digits.width * scale * widest) / 2;
      const reachY = (field.height * size) / 2;
      x = within(x, middle.x - reachX, middle.x + reachX);
      y = within(y, middle.y - reachY, middle.y + reachY - top(digits.height * scale));
    }
    if (parent && parent !== this.#layer) parent.add(digits);
    else if (digits.parent !== rest.node) rest.node.add(digits);
    if (!isDark(colour)) digits.tint = colour;
    const one = { digits, free: rest.of(colour), form, scale, from: { ...at }, x, y, age: 0 };
    this.#flying.push(one);
    this.#place(one);
  }

  /**
   * Returns false if a recent number is too close, or if there are too many. A critical hit replaces the oldest one.
   */
  #findsRoom({ x, y }: Point, form: HitForm): boolean {
    let count = 0;
    let oldest: Flying | undefined;
    for (const one of this.#flying) {
      if (one.form === 'stretch') continue;
      const { from, age } = one;
      if (age < SOON && Math.abs(from.x - x) < BESIDE.x && Math.abs(from.y - y) < BESIDE.y) return false;
      if (age === Number.POSITIVE_INFINITY) continue;
      count++;
      oldest ??= one;
    }
    if (count < MOST) return true;
    if (form !== 'crit') return false;
    oldest!.age = Number.POSITIVE_INFINITY;
    return true;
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
