import type { MainApi } from '../contracts/shell.ts';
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
class Read extends Component {
  protected override enable(): void {
    protectedNodes.add(this.node);
  }
  protected override disable(): void {
    protectedNodes.delete(this.node);
  }
}

/** Keeps messages away from a node while it is visible. Only its height counts: they don't appear beside it either. */
export const keepClear = (node: Node): void => void node.addComponent(new Read());

/** A large temporary announcement on the page, which messages must not cover. */
export class Announcement extends Node {
  constructor(name = '') {
    super(name);
    keepClear(this);
  }
}

class FlowTip extends Node {
  /** Holds the content. It moves up or down to avoid other things, independently of the tip's own animation. */
  readonly body = this.add(new Node());
  readonly bg = this.body.add(new Sprite('ui/tip', 'bg'));
  readonly lb = this.body.add(new Label('', TEXT.tip));
  text = '';
  /** True for a message beside some element. It stays in its place. */
  aside = false;
  /** y at the end of the tip's own animation. */
  end = 0;
  /** Tick in which the tip appeared. */
  since = 0;
}

const GAP = 8;
/** Number of ticks for which a message counts as new. */
const FRESH = 30;
/** Share of the remaining way that a tip moves per tick to avoid other things. */
const SPEED = 0.25;

/** Breaks a text into two lines: after the first comma or else in the middle, but never inside a number. */
function inTwo(text: string): string {
  let at = text.indexOf('，') + 1 || Math.ceil(text.length / 2);
  while (/\d/.test(text[at - 1]) && /\d/.test(text[at])) at++;
  return `${text.slice(0, at)}\n${text.slice(at)}`;
}

interface Span {
  from: number;
  to: number;
}

/** Returns the free height that is nearest to `wanted`: `wanted` itself, or right above or below one of `spans`. */
function freeHeight(wanted: number, half: number, spans: readonly Span[], floor = Number.NEGATIVE_INFINITY): number {
  const away = half + GAP;
  const free = [wanted, ...spans.flatMap(({ from, to }) => [to + away, from - away])].filter(
    (y) => y - half >= floor && spans.every(({ from, to }) => y >= to + away || y <= from - away),
  );
  return free.toSorted((a, b) => Math.abs(a - wanted) - Math.abs(b - wanted))[0] ?? wanted;
}

const overlap = (one: FlowTip, other: FlowTip): boolean =>
  Math.abs(one.x - other.x) < (one.bg.width + other.bg.width) / 2 &&
  Math.abs(one.end - other.end) < (one.bg.height + other.bg.height) / 2;

/**
 * Short messages that fade in, rise, stay for a moment and fade out. Several of them are stacked; equal ones show once.
 */
export class Toasts {
  readonly #parent: Node;
  readonly #layer = new Node('tips');
  readonly #pool = new Pool(() => new FlowTip(), 5);
  /** The newest first. */
  readonly #shown: FlowTip[] = [];

  constructor(parent: Node) {
    this.#parent = parent;
    this.#layer.order = 1000;
    this.#layer.useRenderGroup();
    parent.add(this.#layer);
    eachTick(this.#layer, () => this.#arrange());
  }

  show(...[text, colour, startY, rise, timeScale, width, x]: Parameters<MainApi['showFlowTip']>): void {
    // Repeated taps trigger the same message again.
    for (const tip of this.#shown) if (tip.text === text) return;
    const tip = this.#pool.get(this.#layer);
    const slow = timeScale || 1;
    const start = startY || 200 - this.#parent.height / 2;
    const way = rise || 300;
    tip.aside = x !== undefined;
    tip.since = tickCount();
    tip.opacity = 0;
    tip.text = text;
    tip.lb.text = text;
    tip.lb.colour = hex(colour ?? 0xffffff);
    // The background grows with a long message, up to a limit.
    tip.bg.width = tip.aside ? width! : Math.max(width || 500, Math.min(tip.lb.width + 60, 720));
    if (tip.lb.width > tip.bg.width - 40 && tip.aside) tip.lb.text = inTwo(text);
    tip.bg.height = tip.lb.height + 26;
    tip.lb.scale = Math.min(1, (tip.bg.width - 40) / (tip.lb.width || 1));
    tip.end = start + way;
    const away = tip.aside ? 0 : this.#free(tip, tip.end) - tip.end;
    // A message that has to avoid something appears in its final place, instead of rising across it.
    tip.place(x ?? 0, away ? tip.end : start);
    tip.body.y = away;
    // A message beside an element replaces older ones that it would cover.
    if (tip.aside) this.#dismiss((other) => other.aside && overlap(other, tip));
    this.#shown.unshift(tip);
    tween(tip)
      .to(0.2, { opacity: 255 })
      .to(0.4 * slow, { y: tip.end }, 'quadOut')
      .wait(slow)
      .to(0.2, { opacity: 0 })
      .call(() => this.#drop(tip))
      .start();
  }

  #drop(tip: FlowTip): void {
    this.#shown.splice(this.#shown.indexOf(tip), 1);
    this.#pool.put(tip);
  }

  /** Removes older messages when a window opens. New ones stay, because they probably belong to that window. */
  dismissOld(): void {
    this.#dismiss(({ since }) => tickCount() - since >= FRESH);
  }

  #dismiss(which: (tip: FlowTip) => boolean): void {
    for (const tip of this.#shown.filter(which)) {
      stopTweens(tip);
      tween(tip)
        .to(0.1, { opacity: 0 })
        .call(() => this.#drop(tip))
        .start();
    }
  }

  /** Stacks the messages with the newest at the bottom, clear of the nodes that the player has to read. */
  #arrange(): void {
    let floor = Number.NEGATIVE_INFINITY;
    for (const tip of this.#shown) {
      if (tip.aside) continue;
      const half = tip.bg.height / 2;
      const y = this.#free(tip, Math.max(tip.end, floor + half), floor);
      tip.body.y += (y - tip.end - tip.body.y) * SPEED;
      floor = y + half + GAP;
    }
  }

  #free({ bg }: FlowTip, wanted: number, floor?: number): number {
    const spans = [...protectedNodes].map((node) => this.#spanOf(node));
    return freeHeight(wanted, bg.height / 2, spans, floor);
  }

  #spanOf(node: Node): Span {
    const edge = (share: number) => this.#layer.fromWorld(node.toWorld({ x: 0, y: share * node.height })).y;
    return { from: edge(-node.anchorY), to: edge(1 - node.anchorY) };
  }
}
