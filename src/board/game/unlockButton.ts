import { resManager } from '../../core/resManager.ts';
import { featureOf, nextUnlock } from '../../data/features.ts';
import { tween } from '../../engine/tween.ts';
import { PlayerInfo } from '../../singletons.ts';
import { follow } from '../../ui/follow.ts';
import { RoundButton } from '../../ui/roundButton.ts';

const SIZE = 68;

/** What to play for: the next feature, and the stage that opens it. */
export class UnlockButton extends RoundButton {
  constructor() {
    super('', { size: SIZE });
    // Its pictures come a moment after the page.
    this.scale = 0;
    follow(
      this,
      () => resManager.bundles.shared && (nextUnlock(PlayerInfo.userData.bestStage + 1) ?? 0),
      (stage) => {
        this.active = Boolean(stage);
        if (stage) this.#show(stage);
      },
    );
  }

  #show(stage: number): void {
    this.icon = featureOf(stage).picture;
    this.caption = `${stage}关`;
    this.size = SIZE;
    tween<RoundButton>(this).to(0.3, { scale: 1 }, 'backOut').start();
  }
}
