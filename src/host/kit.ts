import { host } from './index.ts';
import type { VideoOutcome } from './overlay.ts';

/**
 * The advertising kit, our own: a rewarded video is a short play, everything else that an advertising network would
 * show stays away. The game still says where it would have its place, so that another kit can step in.
 */

/** 0 privacy policy, 1 user agreement, 2 age rating. */
export type LegalText = 0 | 1 | 2;

let showText: (text: LegalText) => void = () => {};

/** Whoever can show long texts takes over the three legal ones. */
export function useTextView(view: (text: LegalText) => void): void {
  showText = view;
}

const nothing = (..._placement: unknown[]): void => {};
const no = (): boolean => false;
const atOnce = (done?: () => void): void => done?.();

export const CrossInterface = {
  init: nothing,
  /** The play and the toast. */
  showVideo(_place: number, answers: Record<VideoOutcome, () => void>): void {
    host.overlay.playVideo((outcome) => answers[outcome]());
  },
  showToast: (text: string): void => host.overlay.toast(text),
  showQXTxtNode: (text: LegalText): void => showText(text),

  /** Starting the game says yes to the agreement; no permission is needed. */
  isStartYszc: no,
  applyPermissions: nothing,

  /** Screens of other games' icons: shut as soon as they open. */
  showStartBox: atOnce,
  showCrazyBox: atOnce,
  showNineBox: atOnce,
  initNineBox: nothing,
  initNativePopup: nothing,
  showPopupIcon: nothing,
  showMoreGame: nothing,
  canShowApkMoreGame: no,
  isMutualPush: no,
  isApkOppo: no,
  isAutoADVideo: no,

  showNativeBanner: nothing,
  clearBanner: nothing,
  showRfBanner: nothing,
  hideRfBanner: nothing,
  showNativeInsert: nothing,
  showNativeIcon: nothing,
  showAdMask: nothing,
  hideAdMask: nothing,
  doBtnDelayTime: nothing,

  shortCut: (): void => host.overlay.toast('在浏览器菜单里选择“添加到主屏幕”'),
};

export const QXNativeAdMgr = {
  NATIVE_PLACE_TYPE: { BASE: 0, START: 1, JIESUAN: 2 },
  NATIVE_BANNER_STYLE: { ONE: 0, TWO: 1, ALPHA: 2, PICBANNER: 3 },
  NATIVE_ICON_TYPE: { MASK: 0 },
} as const;

const SDK_TYPE = { web: 0, android: 1 } as const;

export const ADChannelConfig: { sdkType: number; SDK_TYPE: typeof SDK_TYPE; isSpecialBag: 0 | 1 } = {
  sdkType: SDK_TYPE.web,
  SDK_TYPE,
  /** 1 hides the whole menu of the kit. */
  isSpecialBag: 0,
};
