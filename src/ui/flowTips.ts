import { tickCount } from '../engine/clock.ts';
import { eachTick } from '../engine/component.ts';
import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Pool } from '../engine/pool.ts';
import { Sprite } from '../engine/sprite.ts';
import { stopTweens, tween } from '../engine/tween.ts';
import { hex, TEXT } from './style.ts';

const announced: Announcement[] = [];

/** Something large that speaks on the page for a while. Messages stand clear of it, of its height that is. */
export class Announcement extends Node {
  protected override awakened(live: boolean): void {
    if (live) announced.push(this);
    else announced.splice(announced.indexOf(this), 1);
  }
}

class FlowTip extends Node {
  /** Makes way within the tip's own course. */
  readonly body = this.add(new Node());
  readonly bg = this.body.add(new Sprite('ui/tip', 'bg'));
  readonly lb = this.body.add(new Label('', TEXT.tip));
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

  show(text: string, colour?: number, startY?: number, rise?: number, timeScale?: number, width?: number): void {
    // Hasty taps ask for the same words again and again.
    for (const { lb } of this.#shown) if (lb.text === text) return;
    const tip = this.#pool.get(this.#layer);
    const slow = timeScale || 1;
    const start = startY || 200 - this.#parent.height / 2;
    const way = rise || 300;
    tip.place(0, start);
    tip.end = start + way;
    tip.since = tickCount();
    tip.body.y = 0;
    tip.opacity = 0;
    tip.lb.text = text;
    tip.lb.colour = hex(colour ?? 0xffffff);
    // A long message gets the room it needs instead of running over the edges of its background.
    tip.bg.width = Math.max(width || 500, Math.min(tip.lb.width + 60, 720));
    tip.bg.height = tip.lb.height + 26;
    tip.lb.scale = Math.min(1, (tip.bg.width - 40) / (tip.lb.width || 1));
    this.#shown.unshift(tip);
    tween(tip)
      .to(0.2, { opacity: 255 })
      .by(0.4 * slow, { y: way }, 'quadOut')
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
    for (const tip of this.#shown) {
      if (tickCount() - tip.since < FRESH) continue;
      stopTweens(tip);
      tween(tip)
        .to(0.1, { opacity: 0 })
        .call(() => this.#drop(tip))
        .start();
    }
  }

  /** Each tip stands above the younger ones, and all of them clear of what is announced. */
  #arrange(): void {
    let floor = Number.NEGATIVE_INFINITY;
    for (const tip of this.#shown) {
      const half = tip.bg.height / 2;
      const y = this.#clear(Math.max(tip.end, floor + half), half, floor);
      tip.body.y += (y - tip.end - tip.body.y) * SPEED;
      floor = y + half + GAP;
    }
  }

  /** The nearest free height: above an announcement, or below it where younger tips leave room. */
  #clear(y: number, half: number, floor: number): number {
    for (const one of announced) {
      const middle = this.#layer.fromWorld(one.toWorld()).y;
      const apart = one.height / 2 + half + GAP;
      if (Math.abs(y - middle) >= apart) continue;
      return middle - apart - half >= floor && y < middle ? middle - apart : middle + apart;
    }
    return y;
  }
}
