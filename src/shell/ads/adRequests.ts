import { every } from '../../engine/clock.ts';
import { Node } from '../../engine/node.ts';
import { kit, QXNativeAdMgr } from '../../host/kit.ts';
import { Main } from '../../singletons.ts';

const { NATIVE_PLACE_TYPE: PLACE, NATIVE_BANNER_STYLE: STYLE, NATIVE_ICON_TYPE: ICON } = QXNativeAdMgr;
type PlaceName = keyof typeof PLACE;

/**
 * A request from a screen to the advertising kit. `dismissed` has to be called when the player dismisses the banner.
 */
export type AdRequest = (screen: Node, dismissed: () => void) => void;

/** Result code of a banner that the player has dismissed. */
const DISMISSED = -1;
/** The icon is at the left edge, which is free on most screens. */
const ICON_X = -320;

/** Returns the node in which the kit may draw on a screen. It is created with the first request. */
function nodeFor(screen: Node, name: string): Node {
  return screen.children.find((child) => child.name === name) ?? screen.add(new Node(name));
}

/**
 * Returns the nodes for a banner at the bottom of a screen, for its button, and for the area that catches taps beside
 * it.
 */
function bannerNodes(screen: Node): [Node, Node, Node] {
  const [banner, button, tapArea] = ['adNode', 'adChakan', 'adWuchu'].map((name) => nodeFor(screen, name));
  for (const part of [banner, button, tapArea]) part.y = -Main.node.height / 2;
  for (const old of [...banner.children]) old.destroy();
  return [banner, button, tapArea];
}

export const hideBanner: AdRequest = () => kit.hideRfBanner();
export const clearBanner: AdRequest = () => kit.clearBanner();
export const showMask: AdRequest = () => kit.showAdMask();
export const hideMask: AdRequest = () => kit.hideAdMask();
export const delayButton: AdRequest = (screen) => kit.doBtnDelayTime(nodeFor(screen, 'adWuchu'));

export const showIcon: AdRequest = (screen) => {
  const popup = nodeFor(screen, 'btn_popup');
  popup.x = ICON_X;
  kit.showPopupIcon(popup);
};

/** Shows the icon once the kit has started. That can be later than the game. */
export const showIconLater: AdRequest = (screen, dismissed) => {
  const stop = every(3, () => {
    if (!kit.isPopupStarted()) return;
    stop();
    showIcon(screen, dismissed);
  });
};

export const showMaskIcon =
  (size?: number): AdRequest =>
  (screen) =>
    kit.showNativeIcon(PLACE.BASE, ICON.MASK, nodeFor(screen, 'maskNode'), screen, size);

interface BannerOptions {
  style?: 'ONE' | 'TWO';
  /** Whether the banner changes by itself. */
  refreshes?: boolean;
}

export const showBanner =
  (place: PlaceName, { style = 'ONE', refreshes }: BannerOptions = {}): AdRequest =>
  (screen, dismissed) => {
    const closed = (code: number) => code === DISMISSED && dismissed();
    kit.showNativeBanner(PLACE[place], STYLE[style], ...bannerNodes(screen), screen, false, refreshes, closed);
  };

/** A transparent banner. Only for builds that the kit identifies as Oppo's. */
export const showTransparentBanner: AdRequest = (screen) => {
  if (!kit.isApkOppo()) return;
  kit.showNativeBanner(
    PLACE.BASE,
    STYLE.ALPHA,
    nodeFor(screen, 'alphaNode'),
    undefined,
    undefined,
    screen,
    false,
    true,
  );
};

interface InterstitialOptions {
  /** Passes result callbacks, which the kit expects although the game doesn't need them. */
  expectsResult?: true;
  /** Passed on to the kit, which defines its meaning. */
  number?: number;
  /** The screen's close button also closes the interstitial. */
  closesWithScreen?: true;
}

export const showInterstitial =
  (place: PlaceName = 'BASE', options: InterstitialOptions = {}): AdRequest =>
  (screen) => {
    const { expectsResult, number, closesWithScreen } = options;
    const callbacks = expectsResult && { success() {}, cancel() {}, fail() {} };
    const unused = Array.from({ length: 7 }, () => undefined);
    kit.showNativeInsert(
      PLACE[place],
      undefined,
      callbacks,
      ...unused,
      number,
      closesWithScreen && screen.find('close'),
    );
  };

/** The usual ads of a popup: a banner below it and an interstitial. The style TWO adds a second banner. */
export function popupAds(options: BannerOptions = {}) {
  const secondBanner: AdRequest[] = options.style === 'TWO' ? [() => kit.showRfBanner()] : [];
  const interstitial = options.refreshes
    ? showInterstitial('BASE', { closesWithScreen: true })
    : showInterstitial('BASE', { expectsResult: true, number: 1, closesWithScreen: true });
  return {
    onOpen: [clearBanner, ...secondBanner, showBanner('BASE', options), interstitial],
    onClose: [hideBanner, clearBanner],
  };
}

/** Only an interstitial, without a banner. */
export const onlyInterstitial = {
  onOpen: [clearBanner, showInterstitial('BASE', { closesWithScreen: true })],
  onClose: [hideBanner, clearBanner],
};
