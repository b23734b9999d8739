import type { AdApi, BannerPlace, VideoPlace } from '../contracts/services.ts';
import { after } from '../engine/clock.ts';
import { guarded } from '../engine/failures.ts';
import type { HostAds } from '../host/ads.ts';
import { asked } from '../host/asked.ts';
import { host } from '../host/index.ts';
import { kit } from '../host/kit.ts';
import { settings } from '../settings.ts';
import { AD, GameAudio, Global, Main, PlayerInfo, publish } from '../singletons.ts';
import { payGold } from './ads/boxes.ts';

/** The video is gone from the screen before its reward flies. */
const ANSWER_AFTER = 0.3;

/** No video takes longer; a host that has forgotten it must not keep the game. */
const LONGEST = 150;

/** A video that has just been closed may answer so late. */
const LATE = 1;

/** Who has closed so many banners in a day is left alone. */
const MOST_CLOSES = 5;

/** The kit has a popup of its own. */
const POPUP_GOLD = 200;

type Result = 0 | 1 | 2;

class Ad implements AdApi {
  rewardSence: VideoPlace | undefined;
  bannerSence: BannerPlace | undefined;
  lookAdIng = false;
  /** Ends the last video, if it still plays. */
  #end = (): void => {};
  /** The game was out of sight since it began. */
  #left = false;
  #ads: HostAds | undefined;

  constructor() {
    host.lifecycle.onHide(() => {
      this.#left = true;
    });
  }

  showRewardAd(answer?: (result: Result) => void): void {
    // One plays at a time.
    this.#end();
    this.#left = false;
    this.#playing(true);
    this.hideBanner();
    this.#end = asked<Result>(
      (end) =>
        kit.showVideo(0, { success: () => end(1), cancel: () => end(2), fail: () => end(2), none: () => end(0) }),
      (result = 2) => {
        this.#playing(false);
        after(ANSWER_AFTER, () => answer?.(result));
      },
    );
    after(LONGEST, this.#end);
  }

  #playing(on: boolean): void {
    this.lookAdIng = on;
    GameAudio?.suspendOrResume();
  }

  touched(): void {
    if (this.#left && this.lookAdIng) after(LATE, this.#end);
  }

  init(): void {
    if (settings.noAd) return;
    this.#ads ??= host.startAds?.(() => {
      // It may come when the window it was meant for has closed.
      if (!Main.covered) this.hideBanner();
    });
  }

  showBanner(): void {
    if (PlayerInfo.insertAdData.bannerCloseTime < MOST_CLOSES) this.#ads?.showBanner();
  }

  hideBanner(): void {
    this.#ads?.hideBanner();
  }

  showInsert(): void {
    if (Global.ttShowAD) this.#ads?.showInsert();
  }
}

export function startAd(): void {
  publish('AD', new Ad());
  AD.init();
  guarded(() =>
    kit.initNativePopup(
      `金币x${POPUP_GOLD}`,
      () => payGold(POPUP_GOLD),
      () => {},
    ),
  );
}
