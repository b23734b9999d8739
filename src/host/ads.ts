import { settings } from '../settings.ts';
import { type Bridge, type BridgeBanner, type BridgeInsert, type HostName, systemOf } from './bridge.ts';
import type { Channel } from './channel.ts';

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

/** Where the game lives on the host's advertising; it sells nothing there. */
export function bridgeAds(name: HostName, bridge: Bridge, kind: Channel['ads']): StartAds | undefined {
  if (kind === 'none') return undefined;
  return (came) => {
    const banner = attempt(() => createBanner(bridge, name === 'qq' ? settings.qqBanner : settings.ttBanner, came));
    const insert = kind === 'all' ? attempt(() => createInsert(bridge, settings.ttInsert)) : undefined;
    return {
      showBanner: () => attempt(() => banner?.show()),
      hideBanner: () => attempt(() => banner?.hide()),
      showInsert: () => attempt(() => insert?.show()),
    };
  };
}
