import type { Node, Point } from './node.ts';

/** A finger on the screen, in the root's coordinates. */
export interface Touch extends Point {
  readonly id: number;
  readonly startX: number;
  readonly startY: number;
  /** Movement since the last event. */
  dx: number;
  dy: number;
}

export interface TouchHandler {
  /** Return false to pass the touch on to the node beneath. */
  start?(touch: Touch): unknown;
  move?(touch: Touch): void;
  end?(touch: Touch): void;
  /** The touch was interrupted: by the browser, or because a scroll list has taken it over. */
  cancel?(touch: Touch): void;
  /** Called on each move while a descendant handles the touch. Return true to take it over. */
  claim?(touch: Touch, holder: Node): boolean;
  /** The mouse wheel was turned over this node or a descendant. Positive values scroll down. */
  wheel?(distance: number): void;
}

/** A touch that a node is handling. */
interface Held {
  touch: Touch;
  holder: Node;
}

let current: Touches | undefined;

/** Cancels all touches that a node or its descendants have. */
export const cancelTouches = (node: Node): void => current?.cancelIn(node);

/** Returns whether a finger is on the screen, even if no node handles it any more. */
export const isScreenTouched = (): boolean => current?.isTouched ?? false;

/** Passes each touch to the topmost node that handles touches, or to the next one beneath if that node refuses. */
export class Touches {
  #root: Node;
  /** Touches that a node is handling, by pointer id. */
  #held = new Map<number, Held>();
  /** Pointer ids of all fingers on the screen. */
  readonly #down = new Set<number>();

  constructor(root: Node) {
    current = this;
    this.#root = root;
  }

  /**
   * `isOnly` means that no other finger is on the screen. Touches that are still active have missed their end, and are
   * cancelled.
   */
  start(id: number, x: number, y: number, isOnly = false): void {
    if (isOnly) this.cancelAll();
    else this.cancel(id);
    this.#down.add(id);
    const touch: Touch = { id, x, y, startX: x, startY: y, dx: 0, dy: 0 };
    this.#findHandler(this.#root, { x, y }, (holder) => {
      this.#held.set(id, { touch, holder });
      if (holder.touch!.start?.(touch) !== false) return true;
      this.#held.delete(id);
      return false;
    });
  }

  wheel(x: number, y: number, distance: number): void {
    this.#findHandler(this.#root, { x, y }, (top) => {
      let node: Node | undefined = top;
      while (node && !node.touch?.wheel) node = node.parent;
      node?.touch?.wheel?.(distance);
      return true;
    });
  }

  /** Calls `accept` for every node at this point that handles touches, from front to back, until one returns true. */
  #findHandler(node: Node, point: Point, accept: (node: Node) => boolean): boolean {
    if (!node.active || node.opacity === 0) return false;
    const inner = node.fromParent(point);
    if (node.clips && !node.contains(inner)) return false;
    for (let i = node.children.length - 1; i >= 0; i--) {
      if (this.#findHandler(node.children[i], inner, accept)) return true;
    }
    return node.touch !== undefined && node.contains(inner) && accept(node);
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

  get isTouched(): boolean {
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

  /** Cancels a touch whose finger is no longer on the screen. */
  cancel(id: number): void {
    this.#down.delete(id);
    this.#cancelHeld(id);
  }

  #cancelHeld(id: number): void {
    const held = this.#held.get(id);
    if (!held) return;
    this.#held.delete(id);
    held.holder.touch?.cancel?.(held.touch);
  }

  /** Cancels all touches inside a node. Their fingers still count as being on the screen. */
  cancelIn(node: Node): void {
    for (const [id, { holder }] of [...this.#held]) if (holder.isIn(node)) this.#cancelHeld(id);
  }

  cancelAll(): void {
    for (const id of [...this.#down]) this.cancel(id);
  }
}
