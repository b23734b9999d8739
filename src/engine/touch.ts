import type { Node, Point } from './node.ts';

/** A finger on the screen, in the root's coordinates. */
export interface Touch extends Point {
  readonly id: number;
  readonly startX: number;
  readonly startY: number;
  /** Since the last event. */
  dx: number;
  dy: number;
}

export interface TouchHandler {
  /** Answer false to let the touch fall through to what lies beneath. */
  start?(touch: Touch): unknown;
  move?(touch: Touch): void;
  end?(touch: Touch): void;
  /** The touch was taken away: by the host, or by a list that began to scroll. */
  cancel?(touch: Touch): void;
  /** Asked while something inside this node holds the touch: true takes it over. */
  claim?(touch: Touch, holder: Node): boolean;
  /** A mouse wheel turned over this node or something in it; positive moves on to what lies below. */
  wheel?(way: number): void;
}

interface Held {
  touch: Touch;
  holder: Node;
}

let running: Touches | undefined;

/** Takes the touches away that something inside a node holds. */
export const dropTouches = (node: Node): void => running?.cancelIn(node);

/** A finger rests on the screen, whether anything still answers it or not. */
export const fingersRest = (): boolean => running?.resting ?? false;

/** Finds who a touch belongs to: the top-most node that takes touches, then what lies beneath it. */
export class Touches {
  #root: Node;
  #held = new Map<number, Held>();
  readonly #down = new Set<number>();

  constructor(root: Node) {
    running = this;
    this.#root = root;
  }

  /** While a finger is `alone` on the screen, a touch that is still held has lost its end. */
  start(id: number, x: number, y: number, alone = false): void {
    if (alone) this.cancelAll();
    else this.cancel(id);
    this.#down.add(id);
    const touch: Touch = { id, x, y, startX: x, startY: y, dx: 0, dy: 0 };
    this.#offer(this.#root, { x, y }, (holder) => {
      this.#held.set(id, { touch, holder });
      if (holder.touch!.start?.(touch) !== false) return true;
      this.#held.delete(id);
      return false;
    });
  }

  wheel(x: number, y: number, way: number): void {
    this.#offer(this.#root, { x, y }, (top) => {
      let node: Node | undefined = top;
      while (node && !node.touch?.wheel) node = node.parent;
      node?.touch?.wheel?.(way);
      return true;
    });
  }

  /** To all that take touches there, from the front to the back; true once somebody has taken it. */
  #offer(node: Node, at: Point, take: (node: Node) => boolean): boolean {
    if (!node.active || node.opacity === 0) return false;
    const own = node.fromParent(at);
    if (node.clips && !node.contains(own)) return false;
    for (let i = node.children.length - 1; i >= 0; i--) {
      if (this.#offer(node.children[i], own, take)) return true;
    }
    return node.touch !== undefined && node.contains(own) && take(node);
  }

  move(id: number, x: number, y: number): void {
    const held = this.#held.get(id);
    if (!held) return;
    const { touch } = held;
    touch.dx = x - touch.x;
    touch.dy = y - touch.y;
    touch.x = x;
    touch.y = y;
    for (let node = held.holder.parent; node; node = node.parent) {
      if (!node.touch?.claim?.(touch, held.holder)) continue;
      held.holder.touch?.cancel?.(touch);
      held.holder = node;
      node.touch.start?.(touch);
      return;
    }
    held.holder.touch?.move?.(touch);
  }

  get resting(): boolean {
    return this.#down.size > 0;
  }

  end(id: number): void {
    this.#down.delete(id);
    const held = this.#held.get(id);
    if (!held) return;
    this.#held.delete(id);
    if (held.holder.live) held.holder.touch?.end?.(held.touch);
    else held.holder.touch?.cancel?.(held.touch);
  }

  /** The finger has gone. */
  cancel(id: number): void {
    this.#down.delete(id);
    this.#drop(id);
  }

  #drop(id: number): void {
    const held = this.#held.get(id);
    if (!held) return;
    this.#held.delete(id);
    held.holder.touch?.cancel?.(held.touch);
  }

  /** Its fingers still rest on the screen, but hold nothing more. */
  cancelIn(node: Node): void {
    for (const [id, { holder }] of [...this.#held]) if (holder.isIn(node)) this.#drop(id);
  }

  cancelAll(): void {
    for (const id of [...this.#down]) this.cancel(id);
  }
}
