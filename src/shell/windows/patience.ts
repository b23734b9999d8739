import { after, type Cancel } from '../../engine/clock.ts';
import { eachTick } from '../../engine/component.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { dimming } from '../../ui/dimming.ts';

/** What comes sooner needs no word. */
const SOON = 0.3;

/** A turning portal while a window's pictures are on their way. Taps wait with the player. */
export class Patience {
  readonly #node = new Node('patience');
  #waits = 0;
  #word: Cancel | undefined;

  constructor(layer: Node) {
    this.#node.order = 1;
    this.#node.active = false;
    this.#node.add(dimming(110));
    const portal = this.#node.add(new Sprite('portal'));
    eachTick(portal, () => (portal.angle -= 4));
    layer.add(this.#node);
  }

  begin(): void {
    this.#waits++;
    this.#word ??= after(SOON, () => {
      this.#node.active = this.#waits > 0;
    });
  }

  end(): void {
    if (--this.#waits > 0) return;
    this.#word?.();
    this.#word = undefined;
    this.#node.active = false;
  }
}
