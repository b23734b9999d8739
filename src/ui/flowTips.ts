import type { MainApi } from '../contracts/shell.ts';
import { tickCount } from '../engine/clock.ts';
import { Component, eachTick } from '../engine/component.ts';
import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Pool } from '../engine/pool.ts';
import { Sprite } from '../engine/sprite.ts';
import { stopTweens, tween } from '../engine/tween.ts';
import { hex, TEXT } from './style.ts';

/** What is read just now. */
const read = new Set<Node>();

class Read extends Component {
  protected override enable(): void {
    read.add(this.node);
  }
  protected override disable(): void {
    read.delete(this.node);
  }
}

/** Messages stand clear of it while it shows, of its height that is. */
export const keepClear = (node: Node): void => void node.addComponent(new Read());

/** Something large that speaks on the page for a while. */
export class Announcement extends Node {
  constructor(name = '') {
    super(name);
    keepClear(this);
  }
}

class FlowTip extends Node {
  /** Makes way within the tip's own course. */
  readonly body = this.add(new Node());
  readonly bg = this.body.add(new Sprite('ui/tip', 'bg'));
  readonly lb = this.body.add(new Label('', TEXT.tip));
  text = '';
  /** Stands by something, and keeps its place. */
  aside = false;
  /** Where its own course ends. */
  end = 0;
  /** The tick in which it came. */
  since = 0;
}

const GAP = 8;
/** Ticks. */
const FRESH = 30;
/** Share of the way to its place that a tip goes in a tick. */
const SPEED = 0.25;

/** Two lines of much the same length; a comma is the best place to break, a number the worst. */
function inTwo(text: string): string {
  let at = text.indexOf('，') + 1 || Math.ceil(text.length / 2);
  while (/\d/.test(text[at - 1]) && /\d/.test(text[at])) at++;
  return `${text.slice(0, at)}\n${text.slice(at)}`;
}

interface Span {
  from: number;
  to: number;
}

/** The nearest height that is free for a tip: where it wants to be, or above or below something that is read. */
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

/** Short messages that fade in, rise, hold and fade out; any number at once, above each other, but none twice. */
export class FlowTips {
  readonly #parent: Node;
  readonly #layer = new Node('tips');
  readonly #pool = new Pool(() => new FlowTip(), 5);
  /** The youngest first. */
  readonly #shown: FlowTip[] = [];

  constructor(parent: Node) {
    this.#parent = parent;
    this.#layer.order = 1000;
    this.#layer.drawApart();
    parent.add(this.#layer);
    eachTick(this.#layer, () => this.#arrange());
  }

  show(...[text, colour, startY, rise, timeScale, width, x]: Parameters<MainApi['showFlowTip']>): void {
    // Hasty taps ask for the same words again and again.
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
    // A long message gets the room it needs instead of running over the edges of its background.
    tip.bg.width = tip.aside ? width! : Math.max(width || 500, Math.min(tip.lb.width + 60, 720));
    if (tip.lb.width > tip.bg.width - 40 && tip.aside) tip.lb.text = inTwo(text);
    tip.bg.height = tip.lb.height + 26;
    tip.lb.scale = Math.min(1, (tip.bg.width - 40) / (tip.lb.width || 1));
    tip.end = start + way;
    const away = tip.aside ? 0 : this.#free(tip, tip.end) - tip.end;
    // What must make way for something that is read doesn't pass over it either.
    tip.place(x ?? 0, away ? tip.end : start);
    tip.body.y = away;
    // Of two in the same place the older one makes way.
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

  /** Something new is to be read: what was said before makes way, what belongs to it stays. */
  hush(): void {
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

  /** Each tip stands above the younger ones, and all of them clear of what is read. */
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
    const spans = [...read].map((node) => this.#spanOf(node));
    return freeHeight(wanted, bg.height / 2, spans, floor);
  }

  #spanOf(node: Node): Span {
    const edge = (share: number) => this.#layer.fromWorld(node.toWorld({ x: 0, y: share * node.height })).y;
    return { from: edge(-node.anchorY), to: edge(1 - node.anchorY) };
  }
}
