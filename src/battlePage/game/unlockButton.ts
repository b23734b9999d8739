import { shownBestStage } from '../../core/features.ts';
import { resManager } from '../../core/resManager.ts';
import { unlockInfo } from '../../data/features.ts';
import { unlockStageList } from '../../data/stages.ts';
import { tween } from '../../engine/tween.ts';
import { RoundButton } from '../../ui/roundButton.ts';
import { watchRecords } from '../../ui/watchRecords.ts';

const SIZE = 68;

/** Shows the next feature and the stage that unlocks it. */
export class UnlockButton extends RoundButton {
  constructor() {
    super('', { size: SIZE });
    // Hidden until its pictures are loaded, a moment after the page.
    this.scale = 0;
    watchRecords(
      this,
      () => resManager.bundles.shared && (unlockStageList.find((stage) => stage > shownBestStage()) ?? 0),
      (stage) => {
        this.active = Boolean(stage);
        if (stage) this.#show(stage);
      },
    );
  }

  #show(stage: number): void {
    this.icon = unlockInfo(stage).picture;
    this.caption = `${stage}关`;
    this.size = SIZE;
    tween<RoundButton>(this).to(0.3, { scale: 1 }, 'backOut').start();
  }
}
