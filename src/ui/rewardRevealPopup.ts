import type { Node } from '../engine/node.ts';
import { flyToPlaces, showTakeButton } from './flyToPlaces.ts';
import { RewardPopup, type RewardPopupOptions } from './rewardPopup.ts';

/**
 * A popup for several rewards. They come out from behind the ribbon one by one, followed by the button to take them.
 */
export class RewardRevealPopup extends RewardPopup {
  readonly #rewards: readonly Node[];
  readonly #button: Node;

  constructor(options: RewardPopupOptions, rewards: readonly Node[], button: Node) {
    super(options);
    // A single reward appears without this animation.
    this.#rewards = rewards.length > 1 ? rewards : [];
    this.#button = button;
  }

  protected override enter(done: () => void): void {
    const rewards = this.#rewards;
    if (rewards.length === 0) {
      super.enter(done);
      return;
    }
    this.#button.active = false;
    for (const reward of rewards) reward.opacity = 0;
    super.enter(() => {
      const grid = rewards[0].parent!;
      const ribbon = { x: 0, y: (this.height / 2 - grid.y) / grid.scale };
      this.skipAnimation = flyToPlaces(rewards, ribbon, () => {
        showTakeButton(this.#button);
        done();
      });
    });
  }
}
