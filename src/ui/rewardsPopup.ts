import type { Node } from '../engine/node.ts';
import { flyToPlaces, offer } from './flyToPlaces.ts';
import { PrizePopup, type PrizePopupOptions } from './prizePopup.ts';

/**
 * A popup for several rewards. They come out from behind the ribbon one by one, followed by the button to take them.
 */
export class RewardsPopup extends PrizePopup {
  readonly #things: readonly Node[];
  readonly #button: Node;

  constructor(options: PrizePopupOptions, things: readonly Node[], button: Node) {
    super(options);
    // A single reward appears without this animation.
    this.#things = things.length > 1 ? things : [];
    this.#button = button;
  }

  protected override enter(done: () => void): void {
    const things = this.#things;
    if (things.length === 0) {
      super.enter(done);
      return;
    }
    this.#button.active = false;
    for (const thing of things) thing.opacity = 0;
    const come = () => {
      const grid = things[0].parent!;
      const ribbon = { x: 0, y: (this.height / 2 - grid.y) / grid.scale };
      this.skipAnimation = flyToPlaces(things, ribbon, () => {
        offer(this.#button);
        done();
      });
    };
    super.enter(come);
  }
}
