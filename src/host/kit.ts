import type { Node } from '../engine/node.ts';
import { host } from './index.ts';
import type { VideoOutcome } from './overlay.ts';

/** 0 privacy policy, 1 user agreement, 2 age rating. */
export type LegalText = 0 | 1 | 2;

/** One of them is called, once; `none` where no video is to be had. */
export type VideoAnswers = Readonly<Record<VideoOutcome | 'none', () => void>>;

/** Goes on with the game, and says whether there was anything to see. */
export type Closed = (shown?: boolean) => void;

/**
 * What the game asks of an advertising kit. It says where the kit has its places and never waits for what comes of it:
 * `shell/ads/places.ts` lists them by screen. Nodes are where the kit may draw; `open` in `engine/textBox.ts` lays something
 * of the page over one.
 */
export interface Kit {
  init(): void;
  /**
   * Whether the player has yet to agree to the legal texts. The game then asks him, and goes to `showStartBox` only once he
   * has.
   */
  isStartYszc(): boolean;
  initNineBox(gold: number, done: (gold: number) => void): void;
  /** A popup of the kit's own, whenever it likes; it names what the player earns there. */
  initNativePopup(reward: string, earned: () => void, left: () => void): void;
  /** `place` is always 0; what the video is watched for is the text `AD.rewardSence`. */
  showVideo(place: number, answers: VideoAnswers): void;
  showToast(text: string): void;
  showQXTxtNode(text: LegalText): void;

  /** Screens of other games' icons. */
  showStartBox(closed: Closed): void;
  showCrazyBox(closed: Closed): void;
  showNineBox(closed: Closed): void;
  /** A video comes before them. */
  isAutoADVideo(): boolean;
  applyPermissions(): void;

  showPopupIcon(holder: Node): void;
  /** An icon that was asked for earlier has nothing to show before that. */
  isPopupStarted(): boolean;
  showNativeIcon(place: number, type: number, holder: Node, screen: Node, size?: number): void;
  showAdMask(): void;
  hideAdMask(): void;

  /** `stray` catches taps that miss the button; `closed` hears -1 when the player has put the banner aside. */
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
  /** The one that changes by itself. */
  showRfBanner(): void;
  hideRfBanner(): void;
  /** Besides the place: the third are the answers, the eleventh a number, the twelfth the screen's own close button. */
  showNativeInsert(place: number, ...more: unknown[]): void;
  doBtnDelayTime(stray: Node): void;
  isApkOppo(): boolean;

  /** The menu of the first scene. */
  showMoreGame(): void;
  canShowApkMoreGame(): boolean;
  isMutualPush(): boolean;
  shortCut(): void;
  /** Whoever comes in by the shortcut gets something for it. */
  isShortCutGift(): boolean;
}

let showText: (text: LegalText) => void = () => {};

/** Whoever can show long texts takes over the three legal ones. */
export function useTextView(view: (text: LegalText) => void): void {
  showText = view;
}

/** How the game comes to the home screen. On Apple's devices that has a storage of its own. */
export const wayToHomeScreen = (): string =>
  `在浏览器菜单里选择“添加到主屏幕”，下次一点就开。${host.system.ios ? '那里是一局新的游戏，不带现在的进度。' : ''}`;

const nothing = (): void => {};
const no = (): boolean => false;
const atOnce = (closed: Closed): void => closed(false);

/** The game's own: a rewarded video is a short play, and everything else stays away. */
export const ownKit: Kit = {
  init: nothing,
  isStartYszc: no,
  initNineBox: nothing,
  initNativePopup: nothing,
  showVideo: (_place, answers) => host.overlay.playVideo((outcome) => answers[outcome]()),
  showToast: (text) => host.overlay.toast(text),
  showQXTxtNode: (text) => showText(text),

  showStartBox: atOnce,
  showCrazyBox: atOnce,
  showNineBox: atOnce,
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

export let kit: Kit = ownKit;

/** Puts another one in: `useKit({ ...ownKit, showVideo })` has its own videos and nothing else. */
export function useKit(other: Kit = ownKit): void {
  kit = other;
}

export const QXNativeAdMgr = {
  NATIVE_PLACE_TYPE: { BASE: 0, START: 1, JIESUAN: 2 },
  NATIVE_BANNER_STYLE: { ONE: 0, TWO: 1, ALPHA: 2, PICBANNER: 3 },
  NATIVE_ICON_TYPE: { MASK: 0 },
} as const;

/** Switches that a kit may look at: the first two are on before its `init`. */
export const PublicConstant = {
  OPEN_GAME_PAUSE: true,
  OPEN_NATIVE: true,
  /** On from the first lesson about a video. */
  isNeedVideo: false,
};

const SDK_TYPE = { web: 0, android: 1 } as const;

type Store = 'weixin' | 'oppo' | 'vivo' | 'huawei' | 'xiaomi' | 'tt' | 'honor';

interface KitConfig {
  sdkType: number;
  readonly SDK_TYPE: typeof SDK_TYPE;
  /** 1 hides the whole menu of the kit. */
  isSpecialBag: 0 | 1;
  /** Numbers of the channels that the kit serves, of six digits each. */
  ChannelArray: readonly string[];
  /** Its statistics, with a key for each store. */
  ADUmemgConfig: { isOpen: boolean } & Record<`${Store}_key`, string>;
  /** Six digits, others on Android than elsewhere. */
  GameSwitchGameID: string;
}

/** Whoever puts in a kit fills in what it was registered with. */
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
