import { every } from '../../engine/clock.ts';
import { Node } from '../../engine/node.ts';
import { kit, QXNativeAdMgr } from '../../host/kit.ts';
import { Main } from '../../singletons.ts';

const { NATIVE_PLACE_TYPE: PLACE, NATIVE_BANNER_STYLE: STYLE, NATIVE_ICON_TYPE: ICON } = QXNativeAdMgr;
type PlaceName = keyof typeof PLACE;

/** A request from a screen to the advertising kit. `aside` has to be called when the player dismisses the banner. */
export type AdRequest = (screen: Node, dismissed: () => void) => void;

/** Result code of a banner that the player has dismissed. */
const DISMISSED = -1;
/** The icon is at the left edge, which is free on most screens. */
const ICON_X = -320;

/** Returns the node in which the kit may draw on a screen. It is created with the first request. */
function holder(screen: Node, name: string): Node {
  return screen.children.find((child) => child.name === name) ?? screen.add(new Node(name));
}

/**
 * Returns the nodes for a banner at the bottom of a screen, for its button, and for the area that catches taps beside
 * it.
 */
function bannerHolders(screen: Node): [Node, Node, Node] {
  const [banner, button, tapArea] = ['adNode', 'adChakan', 'adWuchu'].map((name) => holder(screen, name));
  for (const part of [banner, button, tapArea]) part.y = -Main.node.height / 2;
  for (const old of [...banner.children]) old.destroy();
  return [banner, button, tapArea];
}

export const noBanner: AdRequest = () => kit.hideRfBanner();
export const clear: AdRequest = () => kit.clearBanner();
export const mask: AdRequest = () => kit.showAdMask();
export const noMask: AdRequest = () => kit.hideAdMask();
export const delay: AdRequest = (screen) => kit.doBtnDelayTime(holder(screen, 'adWuchu'));

export const icon: AdRequest = (screen) => {
  const popup = holder(screen, 'btn_popup');
  popup.x = ICON_X;
  kit.showPopupIcon(popup);
};

/** Shows the icon once the kit has started. That can be later than the game. */
export const lateIcon: AdRequest = (screen, dismissed) => {
  const stop = every(3, () => {
    if (!kit.isPopupStarted()) return;
    stop();
    icon(screen, dismissed);
  });
};

export const maskIcon =
  (size?: number): AdRequest =>
  (screen) =>
    kit.showNativeIcon(PLACE.BASE, ICON.MASK, holder(screen, 'maskNode'), screen, size);

interface BannerOptions {
  style?: 'ONE' | 'TWO';
  /** The banner changes by itself. */
  refreshes?: boolean;
}

export const banner =
  (place: PlaceName, { style = 'ONE', refreshes }: BannerOptions = {}): AdRequest =>
  (screen, dismissed) => {
    const closed = (code: number) => code === DISMISSED && dismissed();
    kit.showNativeBanner(PLACE[place], STYLE[style], ...bannerHolders(screen), screen, false, refreshes, closed);
  };

/** A transparent banner. Only for builds that the kit identifies as Oppo's. */
export const transparentBanner: AdRequest = (screen) => {
  if (!kit.isApkOppo()) return;
  kit.showNativeBanner(PLACE.BASE, STYLE.ALPHA, holder(screen, 'alphaNode'), undefined, undefined, screen, false, true);
};

interface InterstitialOptions {
  /** Passes result callbacks, which the kit expects although the game doesn't need them. */
  heard?: true;
  number?: number;
  /** The screen's close button also closes the interstitial. */
  closes?: true;
}

export const interstitial =
  (place: PlaceName = 'BASE', { heard, number, closes }: InterstitialOptions = {}): AdRequest =>
  (screen) => {
    const answers = heard && { success() {}, cancel() {}, fail() {} };
    const between = Array.from({ length: 7 }, () => undefined);
    kit.showNativeInsert(PLACE[place], undefined, answers, ...between, number, closes && screen.find('close'));
  };

/** The usual ads of a popup: a banner below it and an interstitial. The style TWO adds a second banner. */
export function popupAds(options: BannerOptions = {}) {
  const more: AdRequest[] = options.style === 'TWO' ? [() => kit.showRfBanner()] : [];
  const between = interstitial('BASE', options.refreshes ? { closes: true } : { heard: true, number: 1, closes: true });
  return { onOpen: [clear, ...more, banner('BASE', options), between], onClose: [noBanner, clear] };
}

/** Only an interstitial, without a banner. */
export const onlyInterstitial = { onOpen: [clear, interstitial('BASE', { closes: true })], onClose: [noBanner, clear] };
