import { eachTick } from '../engine/component.ts';
import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import type { Stage } from '../engine/stage.ts';
import { tween } from '../engine/tween.ts';
import { backdrop } from '../ui/backdrop.ts';
import { TEXT } from '../ui/style.ts';

/** Covers the game scene while it starts. */
export class LoadingCover extends Node {
  readonly #sky: Node;

  constructor(stage: Stage) {
    super('loadingNode');
    this.order = 100;
    this.#sky = this.add(backdrop(stage));
    this.#sky.touch = {};
    this.#sky.touchPad = 3000;
    const portal = this.add(new Sprite('portal'));
    portal.y = 40;
    this.add(new Label('正在进入战场', TEXT.button)).y = -80;
    eachTick(portal, () => (portal.angle -= 3));
  }

  /** Fades the cover out. The game accepts touches at once. */
  lift(): void {
    this.#sky.touch = undefined;
    tween<Node>(this)
      .to(0.25, { opacity: 0 })
      .call(() => this.destroy())
      .start();
  }
}
