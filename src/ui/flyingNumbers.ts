import { Digits } from '../engine/digits.ts';
import { Node, type Point } from '../engine/node.ts';
import { ANIMATIONS, type NumberAnimation, pose } from './numberAnimations.ts';
import { hex, INK } from './style.ts';

/** Font size at which the digits are rendered. They are displayed smaller. */
const FONT_SIZE = 40;
const NORMAL_SCALE = 26 / FONT_SIZE;
/** Minimum scale, so that the numbers stay readable on small fields. */
const MIN_SCALE = 0.64;

/** Maximum number of damage numbers at a time. */
const MAX_DAMAGE_NUMBERS = 6;
/** For this many ticks after a number has started, no other one starts within NEIGHBOUR_DISTANCE of it. */
const NEIGHBOUR_TICKS = 40;
const NEIGHBOUR_DISTANCE = { x: 100, y: 60 };

interface FlyingNumber {
  digits: Digits;
  /** The list of the pool that `digits` returns to. */
  unused: Digits[];
  animation: NumberAnimation;
  scale: number;
  /** Where the number was requested. `x` and `y` are corrected so that it stays on the field. */
  from: Point;
  x: number;
  y: number;
  /** In ticks. Infinity removes the number in the next tick. */
  age: number;
}

interface NumberOptions {
  colour?: number;
  animation?: NumberAnimation;
  /** The number takes the scale of this field and stays inside it. It is left out when there are too many. */
  field?: Node;
  /** Node that the number is added to instead of the page. */
  parent?: Node;
}

const clamp = (value: number, min: number, max: number): number => Math.max(min, Math.min(max, value));

/** Dark numbers get a white outline, light ones a dark outline. */
function isDark(colour: number): boolean {
  const [red, green, blue] = [colour >> 16, (colour >> 8) & 255, colour & 255];
  return 0.3 * red + 0.59 * green + 0.11 * blue < 110;
}

const LIGHT_STYLE = { size: FONT_SIZE, colour: '#FFFFFF', stroke: INK };
const darkStyle = (colour: number) => ({
  size: FONT_SIZE,
  colour: colour ? hex(colour) : INK,
  stroke: '#FFFFFF',
  strokeWidth: 0.22,
});

/** Returns how large one unit of a node is on the screen. */
const scaleOnScreen = (node: Node): number => node.toWorld({ x: 1, y: 0 }).x - node.toWorld().x;

/** Moves the start of a number so that it stays inside the field during its whole animation. */
function keepOnField({ x, y }: Point, field: Node, animation: NumberAnimation, width: number, height: number): Point {
  const { maxWidth, maxRise } = ANIMATIONS[animation];
  const middle = field.toWorld();
  const scale = scaleOnScreen(field);
  const reachX = (field.width * scale - width * maxWidth) / 2;
  const reachY = (field.height * scale) / 2;
  return {
    x: clamp(x, middle.x - reachX, middle.x + reachX),
    y: clamp(y, middle.y - reachY, middle.y + reachY - maxRise(height)),
  };
}

/** A pool of numbers in one layer. Unused ones stay there without text, which is cheaper than removing them. */
class DigitsPool {
  readonly node: Node;
  readonly #unused = new Map<number, Digits[]>();

  constructor(node: Node) {
    this.node = node;
  }

  /** Returns the unused numbers for a colour. All light colours share white digits, which are tinted. */
  unused(colour: number): Digits[] {
    const key = isDark(colour) ? colour : -1;
    const unused = this.#unused.get(key) ?? [];
    this.#unused.set(key, unused);
    return unused;
  }

  get(colour: number): Digits {
    const unused = this.unused(colour).pop();
    if (unused) return unused;
    const digits = this.node.add(new Digits('', isDark(colour) ? darkStyle(colour) : LIGHT_STYLE));
    digits.anchorY = 0;
    return digits;
  }
}

/** Numbers that fly over the page: damage, and amounts that a counter gains. `update` moves them, without tweens. */
export class FlyingNumbers {
  readonly #layer: Node;
  readonly #plain: DigitsPool;
  readonly #crit: DigitsPool;
  readonly #flying: FlyingNumber[] = [];

  constructor(layer: Node) {
    this.#layer = layer;
    this.#plain = new DigitsPool(layer.add(new Node('plain')));
    this.#crit = new DigitsPool(layer.add(new Node('crit')));
  }

  get count(): number {
    return this.#flying.length;
  }

  /** Shows a number whose lower edge starts at `at`, in the coordinates of the page or of `parent`. */
  show(text: string, at: Point, { colour = 0xffffff, animation = 'damage', field, parent }: NumberOptions = {}): void {
    if (field && !this.#hasSpace(at, animation)) return;
    const scale = NORMAL_SCALE * Math.max(field ? scaleOnScreen(field) : 1, MIN_SCALE);
    const pool = animation === 'crit' ? this.#crit : this.#plain;
    const digits = pool.get(colour);
    digits.text = text;
    if (!isDark(colour)) digits.tint = colour;
    if (parent && parent !== this.#layer) parent.add(digits);
    else if (digits.parent !== pool.node) pool.node.add(digits);
    const { x, y } = field ? keepOnField(at, field, animation, digits.width * scale, digits.height * scale) : at;
    const number = { digits, unused: pool.unused(colour), animation, scale, from: { ...at }, x, y, age: 0 };
    this.#flying.push(number);
    this.#place(number);
  }

  /**
   * Returns false if a recent number is too close, or if there are too many. A critical hit replaces the oldest one.
   */
  #hasSpace({ x, y }: Point, newAnimation: NumberAnimation): boolean {
    let count = 0;
    let oldest: FlyingNumber | undefined;
    for (const number of this.#flying) {
      const { animation, from, age } = number;
      if (animation === 'gain') continue;
      const near = Math.abs(from.x - x) < NEIGHBOUR_DISTANCE.x && Math.abs(from.y - y) < NEIGHBOUR_DISTANCE.y;
      if (near && age < NEIGHBOUR_TICKS) return false;
      if (age === Number.POSITIVE_INFINITY) continue;
      count++;
      oldest ??= number;
    }
    if (count < MAX_DAMAGE_NUMBERS) return true;
    if (newAnimation !== 'crit') return false;
    oldest!.age = Number.POSITIVE_INFINITY;
    return true;
  }

  #place({ digits, animation, scale, x, y, age }: FlyingNumber): void {
    ANIMATIONS[animation].move(age, FONT_SIZE * scale);
    digits.place(x, y + pose.y);
    digits.scaleX = pose.scaleX * scale;
    digits.scaleY = pose.scaleY * scale;
    digits.opacity = 255 * pose.opacity;
  }

  update(): void {
    let kept = 0;
    for (const number of this.#flying) {
      number.age++;
      if (number.age < ANIMATIONS[number.animation].ticks) {
        this.#place(number);
        this.#flying[kept++] = number;
      } else {
        number.digits.text = '';
        number.unused.push(number.digits);
      }
    }
    this.#flying.length = kept;
  }
}
