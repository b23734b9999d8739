import type { Node } from '../engine/node.ts';
import { host } from './index.ts';
import type { VideoOutcome } from './overlay.ts';

/** 0 privacy policy, 1 user agreement, 2 age rating. */
export type LegalText = 0 | 1 | 2;

/** Callbacks for the result of a video. One of them is called, once; `none` means that there is no video. */
type VideoAnswers = Readonly<Record<VideoOutcome | 'none', () => void>>;

/** Called when a screen of the kit has closed, so that the game goes on. `shown` is false if there was no screen. */
export type Closed = (shown?: boolean) => void;

/**
 * Interface of an advertising kit. The game tells the kit where it may show something, and never depends on the result.
 * `shell/ads/places.ts` lists these places by screen. The kit may draw on the nodes that it gets; `open` in
 * `engine/textBox.ts` is an example of how to lay an element of the page over a node.
 */
export interface Kit {
  init(): void;
  /**
   * Returns whether the player still has to accept the legal texts. The game then asks for it, and calls `showStartBox`
   * only after the player has accepted.
   */
  isStartYszc(): boolean;
  initNineBox(gold: number, done: (gold: number) => void): void;
  /** A popup of the kit, which may open at any time. `reward` names what the player earns there. */
  initNativePopup(reward: string, earned: () => void, left: () => void): void;
  /** Plays a rewarded video. `place` is always 0; `AD.rewardSence` has the purpose of the video. */
  showVideo(place: number, answers: VideoAnswers): void;
  showToast(text: string): void;
  showQXTxtNode(text: LegalText): void;

  /** Screens with icons of other games. */
  showStartBox(closed: Closed): void;
  showCrazyBox(closed: Closed): void;
  showNineBox(closed: Closed): void;
  /** Returns whether a video is shown before these screens. */
  isAutoADVideo(): boolean;
  applyPermissions(): void;

  showPopupIcon(holder: Node): void;
  /** Returns whether the kit has started. Icons that were requested earlier stay empty. */
  isPopupStarted(): boolean;
  showNativeIcon(place: number, type: number, holder: Node, screen: Node, size?: number): void;
  showAdMask(): void;
  hideAdMask(): void;

  /**
   * Shows a banner. `stray` catches taps that miss the button. `closed` receives -1 when the player has closed the
   * banner.
   */
  showNativeBanner(
    place: number,
    style: number,
    holder: Node,
    button: Node | undefined,
    stray: Node | undefined,
    screen: Node,
    moves?: boolean,
    refreshes?: boolean,
    closed?: (code: number) => void,
  ): void;
  clearBanner(): void;
  /** The banner that refreshes by itself. */
  showRfBanner(): void;
  hideRfBanner(): void;
  /**
   * Shows an interstitial. The third argument has the callbacks, the eleventh is a number, and the twelfth is the
   * screen's own close button.
   */
  showNativeInsert(place: number, ...more: unknown[]): void;
  doBtnDelayTime(stray: Node): void;
  isApkOppo(): boolean;

  /** For the menu of the start scene. */
  showMoreGame(): void;
  canShowApkMoreGame(): boolean;
  isMutualPush(): boolean;
  shortCut(): void;
  /** Returns whether players who use the shortcut get a gift. */
  isShortCutGift(): boolean;
}

let showText: (text: LegalText) => void = () => {};

/** Sets the function that shows the three legal texts. */
export function useTextView(view: (text: LegalText) => void): void {
  showText = view;
}

/**
 * Explains how to add the game to the home screen. On Apple devices the game has separate storage there, and starts
 * from the beginning.
 */
export const wayToHomeScreen = (): string =>
  `在浏览器菜单里选择“添加到主屏幕”，下次一点就开。${host.system.ios ? '那里是一局新的游戏，不带现在的进度。' : ''}`;

const nothing = (): void => {};
const no = (): boolean => false;
const showNothing = (closed: Closed): void => closed(false);

/** The built-in kit: a short animation replaces the rewarded video, and there are no other ads. */
export const defaultKit: Kit = {
  init: nothing,
  isStartYszc: no,
  initNineBox: nothing,
  initNativePopup: nothing,
  showVideo: (_place, answers) => host.overlay.playVideo((outcome) => answers[outcome]()),
  showToast: (text) => host.overlay.toast(text),
  showQXTxtNode: (text) => showText(text),

  showStartBox: showNothing,
  showCrazyBox: showNothing,
  showNineBox: showNothing,
  isAutoADVideo: no,
  applyPermissions: nothing,

  showPopupIcon: nothing,
  isPopupStarted: () => true,
  showNativeIcon: nothing,
  showAdMask: nothing,
  hideAdMask: nothing,

  showNativeBanner: nothing,
  clearBanner: nothing,
  showRfBanner: nothing,
  hideRfBanner: nothing,
  showNativeInsert: nothing,
  doBtnDelayTime: nothing,
  isApkOppo: no,

  showMoreGame: nothing,
  canShowApkMoreGame: no,
  isMutualPush: no,
  shortCut: () => host.overlay.toast(wayToHomeScreen()),
  isShortCutGift: no,
};

export let kit: Kit = defaultKit;

/** Replaces the kit. `useKit({ ...defaultKit, showVideo })` changes only the videos. */
export function useKit(other: Kit = defaultKit): void {
  kit = other;
}

export const QXNativeAdMgr = {
  NATIVE_PLACE_TYPE: { BASE: 0, START: 1, JIESUAN: 2 },
  NATIVE_BANNER_STYLE: { ONE: 0, TWO: 1, ALPHA: 2, PICBANNER: 3 },
  NATIVE_ICON_TYPE: { MASK: 0 },
} as const;

/** Flags that a kit may read. The first two are already true when its `init` is called. */
export const PublicConstant = {
  OPEN_GAME_PAUSE: true,
  OPEN_NATIVE: true,
  /** Becomes true with the first tutorial about a video. */
  isNeedVideo: false,
};

const SDK_TYPE = { web: 0, android: 1 } as const;

type Store = 'weixin' | 'oppo' | 'vivo' | 'huawei' | 'xiaomi' | 'tt' | 'honor';

interface KitConfig {
  sdkType: number;
  readonly SDK_TYPE: typeof SDK_TYPE;
  /** 1 hides the kit's whole menu. */
  isSpecialBag: 0 | 1;
  /** Numbers of the channels that the kit serves, with six digits each. */
  ChannelArray: readonly string[];
  /** Statistics of the kit, with a key for each app store. */
  ADUmemgConfig: { isOpen: boolean } & Record<`${Store}_key`, string>;
  /** A number with six digits, which is different on Android. */
  GameSwitchGameID: string;
}

/** Registration data of the kit. Operators who connect a kit fill it in. */
export const ADChannelConfig: KitConfig = {
  sdkType: SDK_TYPE.web,
  SDK_TYPE,
  isSpecialBag: 0,
  ChannelArray: [],
  ADUmemgConfig: {
    isOpen: true,
    weixin_key: '',
    oppo_key: '',
    vivo_key: '',
    huawei_key: '',
    xiaomi_key: '',
    tt_key: '',
    honor_key: '',
  },
  GameSwitchGameID: '',
};
