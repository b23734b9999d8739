import { every } from '../../engine/clock.ts';
import { Node } from '../../engine/node.ts';
import { kit, QXNativeAdMgr } from '../../host/kit.ts';
import { Main } from '../../singletons.ts';

const { NATIVE_PLACE_TYPE: PLACE, NATIVE_BANNER_STYLE: STYLE, NATIVE_ICON_TYPE: ICON } = QXNativeAdMgr;
type PlaceName = keyof typeof PLACE;

/** Something that a screen asks of the kit. `aside` goes on when the player has put the banner aside. */
export type Ask = (screen: Node, aside: () => void) => void;

const ASIDE = -1;
/** The icon hangs on the left edge, where few screens have anything. */
const ICON_X = -320;

/** Where the kit may draw on a screen; made when it is first asked to. */
function holder(screen: Node, name: string): Node {
  return screen.children.find((child) => child.name === name) ?? screen.add(new Node(name));
}

/** The banner lies at the foot of the screen; the button on it and the area that catches its clicks stand beside it. */
function bannerHolders(screen: Node): [Node, Node, Node] {
  const [banner, button, stray] = ['adNode', 'adChakan', 'adWuchu'].map((name) => holder(screen, name));
  for (const part of [banner, button, stray]) part.y = -Main.node.height / 2;
  for (const old of [...banner.children]) old.destroy();
  return [banner, button, stray];
}

export const noBanner: Ask = () => kit.hideRfBanner();
export const clear: Ask = () => kit.clearBanner();
export const mask: Ask = () => kit.showAdMask();
export const noMask: Ask = () => kit.hideAdMask();
export const delay: Ask = (screen) => kit.doBtnDelayTime(holder(screen, 'adWuchu'));

export const icon: Ask = (screen) => {
  const popup = holder(screen, 'btn_popup');
  popup.x = ICON_X;
  kit.showPopupIcon(popup);
};

/** The kit may start later than the game. */
export const lateIcon: Ask = (screen, aside) => {
  const stop = every(3, () => {
    if (!kit.isPopupStarted()) return;
    stop();
    icon(screen, aside);
  });
};

export const maskIcon =
  (size?: number): Ask =>
  (screen) =>
    kit.showNativeIcon(PLACE.BASE, ICON.MASK, holder(screen, 'maskNode'), screen, size);

interface BannerOptions {
  style?: 'ONE' | 'TWO';
  /** It changes by itself. */
  refreshes?: boolean;
}

export const banner =
  (place: PlaceName, { style = 'ONE', refreshes }: BannerOptions = {}): Ask =>
  (screen, aside) => {
    const closed = (code: number) => code === ASIDE && aside();
    kit.showNativeBanner(PLACE[place], STYLE[style], ...bannerHolders(screen), screen, false, refreshes, closed);
  };

/** One that the player can see through, for builds that the kit knows as Oppo's. */
export const seeThrough: Ask = (screen) => {
  if (!kit.isApkOppo()) return;
  kit.showNativeBanner(PLACE.BASE, STYLE.ALPHA, holder(screen, 'alphaNode'), undefined, undefined, screen, false, true);
};

interface InsertOptions {
  /** The kit tells how it went; the game has no use for it. */
  heard?: true;
  number?: number;
  /** The screen's own button closes it. */
  closes?: true;
}

export const insert =
  (place: PlaceName = 'BASE', { heard, number, closes }: InsertOptions = {}): Ask =>
  (screen) => {
    const answers = heard && { success() {}, cancel() {}, fail() {} };
    const between = Array.from({ length: 7 }, () => undefined);
    kit.showNativeInsert(PLACE[place], undefined, answers, ...between, number, closes && screen.find('close'));
  };

/** The usual banner below a popup, with what may come between. TWO has one more below it. */
export function picture(options: BannerOptions = {}) {
  const more: Ask[] = options.style === 'TWO' ? [() => kit.showRfBanner()] : [];
  const between = insert('BASE', options.refreshes ? { closes: true } : { heard: true, number: 1, closes: true });
  return { comes: [clear, ...more, banner('BASE', options), between], goes: [noBanner, clear] };
}

/** Only what comes between. */
export const plainPicture = { comes: [clear, insert('BASE', { closes: true })], goes: [noBanner, clear] };
