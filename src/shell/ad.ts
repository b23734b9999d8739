import type { AdApi, BannerPlace, VideoPlace } from '../contracts/services.ts';
import { after } from '../engine/clock.ts';
import { runSafely } from '../engine/failures.ts';
import type { HostAds } from '../host/ads.ts';
import { askOnce } from '../host/askOnce.ts';
import { host } from '../host/index.ts';
import { kit } from '../host/kit.ts';
import { settings } from '../settings.ts';
import { AD, GameAudio, Global, Main, PlayerInfo, publish } from '../singletons.ts';
import { payGold } from './ads/boxes.ts';

/** Seconds between the end of a video and the callback, so that the video has disappeared when the reward is shown. */
const CALLBACK_DELAY = 0.3;

/** Seconds after which a video counts as failed, in case the host never reports its end. */
const VIDEO_TIMEOUT = 150;

/** Seconds that the host has to report the end of a video after the player has returned to the game. */
const END_TIMEOUT = 1;

/** Number of banners that the player can close on one day before no more are shown. */
const MAX_CLOSED_BANNERS = 5;

/** Gold for the advertising kit's own popup. */
const POPUP_GOLD = 200;

/** 0: there is no video, 1: watched to the end, 2: closed early or failed. */
type Result = 0 | 1 | 2;

class Ad implements AdApi {
  rewardSence: VideoPlace | undefined;
  bannerSence: BannerPlace | undefined;
  lookAdIng = false;
  /** Ends the current video, if there is one. */
  #endVideo = (): void => {};
  /** Whether the game has been in the background since the video started. */
  #wasHidden = false;
  #ads: HostAds | undefined;

  constructor() {
    host.lifecycle.onHide(() => {
      this.#wasHidden = true;
    });
  }

  showRewardAd(answer?: (result: Result) => void): void {
    // Only one video can play at a time.
    this.#endVideo();
    this.#wasHidden = false;
    this.#setPlaying(true);
    this.hideBanner();
    this.#endVideo = askOnce<Result>(
      (end) =>
        kit.showVideo(0, { success: () => end(1), cancel: () => end(2), fail: () => end(2), none: () => end(0) }),
      (result = 2) => {
        this.#setPlaying(false);
        after(CALLBACK_DELAY, () => answer?.(result));
      },
    );
    after(VIDEO_TIMEOUT, this.#endVideo);
  }

  #setPlaying(on: boolean): void {
    this.lookAdIng = on;
    GameAudio?.suspendOrResume();
  }

  touched(): void {
    if (this.#wasHidden && this.lookAdIng) after(END_TIMEOUT, this.#endVideo);
  }

  init(): void {
    if (settings.noAd) return;
    this.#ads ??= host.startAds?.(() => {
      // The banner may arrive after its window has closed.
      if (!Main.covered) this.hideBanner();
    });
  }

  showBanner(): void {
    if (PlayerInfo.insertAdData.bannerCloseTime < MAX_CLOSED_BANNERS) this.#ads?.showBanner();
  }

  hideBanner(): void {
    this.#ads?.hideBanner();
  }

  showInsert(): void {
    if (Global.ttShowAD) this.#ads?.showInterstitial();
  }
}

export function startAd(): void {
  publish('AD', new Ad());
  AD.init();
  runSafely(() =>
    kit.initNativePopup(
      `金币x${POPUP_GOLD}`,
      () => payGold(POPUP_GOLD),
      () => {},
    ),
  );
}
