import type { TipOptions } from '../core/tip.ts';
import { tickCount } from '../engine/clock.ts';
import { Component, eachTick } from '../engine/component.ts';
import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Pool } from '../engine/pool.ts';
import { Sprite } from '../engine/sprite.ts';
import { stopTweens, tween } from '../engine/tween.ts';
import { hex, TEXT } from './style.ts';

/** Nodes that the player has to read at the moment. Messages must not cover them. */
const protectedNodes = new Set<Node>();

/** Registers its node in `protectedNodes` while the node is visible. */
class KeepClear extends Component {
  protected override enable(): void {
    protectedNodes.add(this.node);
  }
  protected override disable(): void {
    protectedNodes.delete(this.node);
  }
}

/** Keeps messages away from a node while it is visible. Only its height counts: they don't appear beside it either. */
export const keepClear = (node: Node): void => void node.addComponent(new KeepClear());

/** A large temporary announcement on the page, which messages must not cover. */
export class Announcement extends Node {
  constructor(name = '') {
    super(name);
    keepClear(this);
  }
}

class Toast extends Node {
  /**
   * Contains background and text. It moves up or down to avoid other things, independently of the toast's animation.
   */
  readonly body = this.add(new Node());
  readonly bg = this.body.add(new Sprite('ui/tip', 'bg'));
  readonly lb = this.body.add(new Label('', TEXT.tip));
  text = '';
  /** True for a message beside some element. It stays in its place. */
  fixed = false;
  /** y at the end of the toast's own animation. */
  endY = 0;
  /** Tick in which the toast appeared. */
  shownAt = 0;
}

const GAP = 8;
/** Number of ticks for which a message counts as new. */
const NEW_TICKS = 30;
/** Share of the remaining distance by which a toast moves per tick to avoid other things. */
const AVOID_SHARE = 0.25;

/** Breaks a text into two lines: after the first comma or else in the middle, but never inside a number. */
function breakInTwo(text: string): string {
  let end = text.indexOf('，') + 1 || Math.ceil(text.length / 2);
  while (/\d/.test(text[end - 1]) && /\d/.test(text[end])) end++;
  return `${text.slice(0, end)}\n${text.slice(end)}`;
}

/** The vertical extent of something. */
interface Span {
  bottom: number;
  top: number;
}

/**
 * Returns the y position nearest to `wanted` where a toast covers none of the spans: `wanted` itself, or right above or
 * below a span. `floor` is the lowest position of the toast's lower edge.
 */
function nearestFreeY(wanted: number, height: number, spans: readonly Span[], floor: number): number {
  const distance = height / 2 + GAP;
  const isFree = (y: number) =>
    y - height / 2 >= floor && spans.every(({ bottom, top }) => y >= top + distance || y <= bottom - distance);
  const places = [wanted, ...spans.flatMap(({ bottom, top }) => [top + distance, bottom - distance])];
  return places.filter(isFree).toSorted((a, b) => Math.abs(a - wanted) - Math.abs(b - wanted))[0] ?? wanted;
}

const overlap = (one: Toast, other: Toast): boolean =>
  Math.abs(one.x - other.x) < (one.bg.width + other.bg.width) / 2 &&
  Math.abs(one.endY - other.endY) < (one.bg.height + other.bg.height) / 2;

/**
 * Short messages that fade in, rise, stay for a moment and fade out. Several of them are stacked; equal ones show once.
 */
export class Toasts {
  readonly #parent: Node;
  readonly #layer = new Node('tips');
  readonly #pool = new Pool(() => new Toast(), 5);
  /** The newest first. */
  readonly #shown: Toast[] = [];

  constructor(parent: Node) {
    this.#parent = parent;
    this.#layer.order = 1000;
    this.#layer.useRenderGroup();
    parent.add(this.#layer);
    eachTick(this.#layer, () => this.#arrange());
  }

  show(text: string, { colour, startY, rise, timeScale, width, x }: TipOptions = {}): void {
    // Repeated taps trigger the same message again.
    if (this.#shown.some((shown) => shown.text === text)) return;
    const toast = this.#pool.get(this.#layer);
    const slowness = timeScale || 1;
    const start = startY || 200 - this.#parent.height / 2;
    toast.fixed = x !== undefined;
    toast.shownAt = tickCount();
    toast.opacity = 0;
    toast.text = text;
    toast.lb.text = text;
    toast.lb.colour = hex(colour ?? 0xffffff);
    // The background grows with a long message, up to a limit.
    toast.bg.width = toast.fixed ? width! : Math.max(width || 500, Math.min(toast.lb.width + 60, 720));
    if (toast.lb.width > toast.bg.width - 40 && toast.fixed) toast.lb.text = breakInTwo(text);
    toast.bg.height = toast.lb.height + 26;
    toast.lb.scale = Math.min(1, (toast.bg.width - 40) / (toast.lb.width || 1));
    toast.endY = start + (rise || 300);
    const offset = toast.fixed ? 0 : this.#freeY(toast, toast.endY) - toast.endY;
    // A message that has to avoid something appears in its final place, instead of rising across it.
    toast.place(x ?? 0, offset ? toast.endY : start);
    toast.body.y = offset;
    // A message beside an element replaces older ones that it would cover.
    if (toast.fixed) this.#dismiss((other) => other.fixed && overlap(other, toast));
    this.#shown.unshift(toast);
    tween(toast)
      .to(0.2, { opacity: 255 })
      .to(0.4 * slowness, { y: toast.endY }, 'quadOut')
      .wait(slowness)
      .to(0.2, { opacity: 0 })
      .call(() => this.#remove(toast))
      .start();
  }

  #remove(toast: Toast): void {
    this.#shown.splice(this.#shown.indexOf(toast), 1);
    this.#pool.put(toast);
  }

  /** Removes older messages when a window opens. New ones stay, because they probably belong to that window. */
  dismissOld(): void {
    this.#dismiss(({ shownAt }) => tickCount() - shownAt >= NEW_TICKS);
  }

  #dismiss(which: (toast: Toast) => boolean): void {
    for (const toast of this.#shown.filter(which)) {
      stopTweens(toast);
      tween(toast)
        .to(0.1, { opacity: 0 })
        .call(() => this.#remove(toast))
        .start();
    }
  }

  /** Stacks the messages with the newest at the bottom, clear of the nodes that the player has to read. */
  #arrange(): void {
    let floor = Number.NEGATIVE_INFINITY;
    for (const toast of this.#shown) {
      if (toast.fixed) continue;
      const half = toast.bg.height / 2;
      const y = this.#freeY(toast, Math.max(toast.endY, floor + half), floor);
      toast.body.y += (y - toast.endY - toast.body.y) * AVOID_SHARE;
      floor = y + half + GAP;
    }
  }

  #freeY({ bg }: Toast, wanted: number, floor = Number.NEGATIVE_INFINITY): number {
    const spans = [...protectedNodes].map((node) => this.#spanOf(node));
    return nearestFreeY(wanted, bg.height, spans, floor);
  }

  #spanOf(node: Node): Span {
    const edge = (share: number) => this.#layer.fromWorld(node.toWorld({ x: 0, y: share * node.height })).y;
    return { bottom: edge(-node.anchorY), top: edge(1 - node.anchorY) };
  }
}
