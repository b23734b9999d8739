import { moneyChange } from '../../core/economy.ts';
import { runSafely } from '../../engine/failures.ts';
import { askOnce } from '../../host/askOnce.ts';
import { kit } from '../../host/kit.ts';
import { AD } from '../../singletons.ts';

/** Gold for looking at the kit's boxes: screens with icons of other games. */
const BOX_GOLD = 100;

export function payGold(amount: number): void {
  moneyChange(amount, true);
  runSafely(() => kit.showToast(`获得${amount}金币`));
}

/** Shows both boxes, one after the other. */
function showBoxes(done: () => void): void {
  askOnce<boolean>(
    (closed) => kit.showCrazyBox(closed),
    (sawCrazyBox) =>
      askOnce<boolean>(
        (closed) => kit.showNineBox(closed),
        (sawNineBox) => {
          if (sawCrazyBox || sawNineBox) payGold(BOX_GOLD);
          done();
        },
      ),
  );
}

/** Plays the kit's automatic video, if it has one. Calls back with true if the player has cancelled it. */
function showAutoVideo(done: (cancelled: boolean) => void): void {
  askOnce<'cancelled'>(
    (answer) => {
      const finished = () => answer();
      AD.rewardSence = undefined;
      if (!kit.isAutoADVideo()) finished();
      else {
        kit.showVideo(0, { success: finished, fail: finished, none: finished, cancel: () => answer('cancelled') });
      }
    },
    (result) => done(result === 'cancelled'),
  );
}

/**
 * Returns a function that calls `then` after the kit's video and boxes. If it is called again meanwhile, it doesn't
 * wait for them any longer.
 */
export function afterBoxes(then: () => void): () => void {
  let isWaiting = false;
  const finish = () => {
    if (!isWaiting) return;
    isWaiting = false;
    then();
  };
  return () => {
    if (isWaiting) {
      finish();
      return;
    }
    isWaiting = true;
    showAutoVideo((cancelled) => {
      if (cancelled) isWaiting = false;
      else showBoxes(finish);
    });
  };
}
