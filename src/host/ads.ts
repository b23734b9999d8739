import { settings } from '../settings.ts';
import { type Bridge, type BridgeBanner, type BridgeInsert, type HostName, systemOf } from './bridge.ts';

/** Advertising that the host itself lays over the game. */
export interface HostAds {
  showBanner(): void;
  hideBanner(): void;
  showInsert(): void;
}

/** Asks the host for what it offers; `came` runs whenever a new banner has come. */
export type StartAds = (came: () => void) => HostAds;

const failed = (error: unknown): void => console.warn('ad fail', error);

/** Advertising fails in many ways, at once and later; the game goes on in all of them. */
function attempt<T>(action: () => T): T | undefined {
  try {
    const result = action();
    Promise.resolve(result).catch(failed);
    return result;
  } catch (error) {
    failed(error);
    return undefined;
  }
}

const FIRST_SIZE = { width: 300, height: 120 };

function createBanner(bridge: Bridge, adUnitId: string, came: () => void): BridgeBanner | undefined {
  if (!adUnitId || !bridge.createBannerAd) return undefined;
  const { windowWidth, windowHeight } = systemOf(bridge);
  const placeOf = ({ width, height }: typeof FIRST_SIZE) => ({
    left: (windowWidth - width) / 2,
    top: windowHeight - height,
  });
  const style = { ...FIRST_SIZE, ...placeOf(FIRST_SIZE) };
  const banner = bridge.createBannerAd({ adUnitId, adIntervals: 30, style });
  banner.onError(failed);
  banner.onResize((size) => {
    Object.assign(banner.style, placeOf(size));
    came();
  });
  return banner;
}

function createInsert(bridge: Bridge, adUnitId: string): BridgeInsert | undefined {
  if (!adUnitId) return undefined;
  const insert = bridge.createInterstitialAd?.({ adUnitId });
  insert?.onError(failed);
  return insert;
}

/** Marks that a page around the game may carry: channels that sell, and Toutiao's build that doesn't. */
type Marks = Partial<Record<'QuickSDK' | 'bl' | 'xiaomi' | 'tt_ADGame', unknown>>;

/** QQ sells nothing on Apple's devices, and Toutiao has a build that lives on advertising alone. */
export function bridgeAds(
  name: HostName,
  bridge: Bridge,
  ios: boolean,
  { QuickSDK, bl, xiaomi, tt_ADGame }: Marks = globalThis as Marks,
): StartAds | undefined {
  const onQq = name === 'qq' && ios && !QuickSDK && !bl;
  const onTt = name === 'tt' && tt_ADGame;
  if (xiaomi || !(onQq || onTt)) return undefined;
  return (came) => {
    const banner = attempt(() => createBanner(bridge, onQq ? settings.qqBanner : settings.ttBanner, came));
    const insert = onTt ? attempt(() => createInsert(bridge, settings.ttInsert)) : undefined;
    return {
      showBanner: () => attempt(() => banner?.show()),
      hideBanner: () => attempt(() => banner?.hide()),
      showInsert: () => attempt(() => insert?.show()),
    };
  };
}
