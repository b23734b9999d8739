import { after, type Cancel } from '../../engine/clock.ts';
import { Global, Main } from '../../singletons.ts';
import { pageTip } from '../tip.ts';

/** Delay before the time is requested again, in seconds. */
const RETRY = 3;

let retry: Cancel | undefined;

/** Stops the game's clock until the current time is known. */
export function waitForTime(): void {
  retry?.();
  Main.onShowKey = true;
  retry = after(RETRY, () => {
    pageTip('请检查网络！');
    waitForTime();
  });
  Global.getGt((now) => {
    retry?.();
    Global.lastGetTime = now;
    Main.onShowKey = false;
  });
}
