import { shownBestStage } from '../../core/features.ts';
import { PAGE } from '../../data/pages.ts';
import type { Cancel } from '../../engine/clock.ts';
import { Component } from '../../engine/component.ts';
import { Label } from '../../engine/label.ts';
import { Sprite } from '../../engine/sprite.ts';
import { tween } from '../../engine/tween.ts';
import { bottom, Guide, Main } from '../../singletons.ts';
import { onPaper } from '../../ui/style.ts';
import { onTap } from '../../ui/tap.ts';
import type { PageButton } from './pageButton.ts';

/** How often the bubble appears, and how long it stays, in seconds. */
const INTERVAL = 30;
const VISIBLE_TIME = 5;
/** Stages in which players may need more space for merging. */
const STAGES = { first: 6, last: 100 };

/** Speech bubble that advertises the pack for a larger merge grid, until the player has opened the store. */
export class PackBubble extends Component<PageButton> {
  readonly #bubble = new Sprite('ui/callout', 'packBubble');
  #wasShown = false;
  #stop: Cancel | undefined;

  get shown(): boolean {
    return this.#bubble.active;
  }

  protected override load(): void {
    const bubble = this.#bubble;
    bubble.active = false;
    // Between the icon and the buttons above the bar.
    this.node.add(bubble).place(-11, 41);
    bubble.touchPad = 1;
    bubble.add(new Label('合成室礼包', onPaper(24))).y = 10;
    onTap(bubble, () => this.node.tapped(), { sound: null });
    this.#stop = this.every(INTERVAL, () => this.#show());
  }

  #show(): void {
    const stage = shownBestStage();
    const fits = stage >= STAGES.first && stage <= STAGES.last && Main.checkHcslb();
    if (!fits || bottom.nowPage === PAGE.store || Main.covered || Guide?.node.active) return;
    this.#wasShown = true;
    this.node.redDot = false;
    this.#bubble.active = true;
    this.#bubble.scale = 0.6;
    tween(this.#bubble).to(0.25, { scale: 1 }, 'backOut').start();
    this.after(VISIBLE_TIME, () => {
      this.#bubble.active = false;
    });
  }

  protected override update(): void {
    if (!this.#wasShown || bottom.nowPage !== PAGE.store) return;
    this.#bubble.active = false;
    this.#wasShown = false;
    this.#stop?.();
  }
}
