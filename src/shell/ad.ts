import type { AdApi } from '../contracts/services.ts';
import { after } from '../engine/clock.ts';
import { CrossInterface } from '../host/kit.ts';
import { GameAudio, publish } from '../singletons.ts';

/** The video is gone from the screen before its reward flies. */
const ANSWER_AFTER = 0.3;

function createAd(): AdApi {
  function playing(on: boolean): void {
    ad.lookAdIng = on;
    GameAudio?.suspendOrResume();
  }

  const ad: AdApi = {
    lookAdIng: false,

    showRewardAd(answer) {
      const ended = (result: 1 | 2) => () => {
        playing(false);
        after(ANSWER_AFTER, () => answer?.(result));
      };
      playing(true);
      CrossInterface.showVideo(0, { success: ended(1), cancel: ended(2), fail: ended(2) });
    },

    // A web page has neither banners nor interstitials; popups still say where they would have their place.
    init() {},
    showBanner() {},
    hideBanner() {},
    showInsert() {},
  };
  return ad;
}

export function startAd(): void {
  publish('AD', createAd());
}
