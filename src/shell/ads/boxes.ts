import { moneyChange } from '../../core/economy.ts';
import { runSafely } from '../../engine/failures.ts';
import { askOnce } from '../../host/askOnce.ts';
import { kit } from '../../host/kit.ts';
import { AD } from '../../singletons.ts';

const GOLD = 100;

export function payGold(amount: number): void {
  moneyChange(amount, true);
  runSafely(() => kit.showToast(`获得${amount}金币`));
}

/** Shows two screens with icons of other games. The player gets a little gold for looking at them. */
function showBoxes(done: () => void): void {
  askOnce<boolean>(
    (closed) => kit.showCrazyBox(closed),
    (crazy) =>
      askOnce<boolean>(
        (closed) => kit.showNineBox(closed),
        (nine) => {
          if (crazy || nine) payGold(GOLD);
          done();
        },
      ),
  );
}

/**
 * Returns a function that calls `then` after the kit's video and its screens with other games. If it is called again
 * meanwhile, it doesn't wait for them any longer.
 */
export function afterBoxes(then: () => void): () => void {
  let waits = false;
  const goOn = () => {
    if (!waits) return;
    waits = false;
    then();
  };
  return () => {
    if (waits) {
      goOn();
      return;
    }
    waits = true;
    askOnce<'left'>(
      (answer) => {
        const seen = () => answer();
        AD.rewardSence = undefined;
        if (!kit.isAutoADVideo()) seen();
        else kit.showVideo(0, { success: seen, fail: seen, none: seen, cancel: () => answer('left') });
      },
      (left) => {
        if (left) waits = false;
        else showBoxes(goOn);
      },
    );
  };
}
