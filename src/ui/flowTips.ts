import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Pool } from '../engine/pool.ts';
import { Sprite } from '../engine/sprite.ts';
import { stopTweens, tween } from '../engine/tween.ts';
import { hex, TEXT } from './style.ts';

class FlowTip extends Node {
  readonly #body = this.add(new Node());
  readonly bg = this.#body.add(new Sprite('ui/tip', 'bg'));
  readonly lb = this.#body.add(new Label('', TEXT.tip));
  #raised = 0;

  /** Above its own way. */
  raise(way: number): void {
    this.#raised += way;
    stopTweens(this.#body);
    tween(this.#body).to(0.15, { y: this.#raised }, 'quadOut').start();
  }

  reset(): void {
    stopTweens(this.#body);
    this.#body.y = 0;
    this.#raised = 0;
  }
}

const GAP = 8;

/** Short messages that fade in, rise, hold and fade out; any number at once, above each other, but none twice. */
export class FlowTips {
  readonly #parent: Node;
  readonly #pool = new Pool(() => new FlowTip(), 5);
  readonly #shown = new Set<FlowTip>();

  constructor(parent: Node) {
    this.#parent = parent;
  }

  show(text: string, colour?: number, startY?: number, rise?: number, timeScale?: number, width?: number): void {
    // Hasty taps ask for the same words again and again.
    for (const { lb } of this.#shown) if (lb.text === text) return;
    const tip = this.#pool.get(this.#parent);
    const slow = timeScale || 1;
    tip.order = 1000;
    tip.place(0, startY || 200 - this.#parent.height / 2);
    tip.opacity = 0;
    tip.lb.text = text;
    tip.lb.colour = hex(colour ?? 0xffffff);
    // A long message gets the room it needs instead of running over the edges of its background.
    tip.bg.width = Math.max(width || 500, Math.min(tip.lb.width + 60, 720));
    tip.bg.height = tip.lb.height + 26;
    tip.lb.scale = Math.min(1, (tip.bg.width - 40) / (tip.lb.width || 1));
    for (const older of this.#shown) older.raise(tip.bg.height + GAP);
    this.#shown.add(tip);
    tip.reset();
    tween(tip)
      .to(0.2, { opacity: 255 })
      .by(0.4 * slow, { y: rise || 300 }, 'quadOut')
      .wait(slow)
      .to(0.2, { opacity: 0 })
      .call(() => {
        this.#shown.delete(tip);
        this.#pool.put(tip);
      })
      .start();
  }
}
