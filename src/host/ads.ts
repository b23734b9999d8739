import { settings } from '../settings.ts';
import { type Bridge, type BridgeBanner, type BridgeInsert, type HostName, systemOf } from './bridge.ts';
import type { Channel } from './channel.ts';

/** Ads that the host itself shows over the game. */
export interface HostAds {
  showBanner(): void;
  hideBanner(): void;
  showInsert(): void;
}

/** Creates the host's ads. `came` is called whenever a new banner has been loaded. */
export type StartAds = (came: () => void) => HostAds;

const failed = (error: unknown): void => console.warn('ad fail', error);

/** Calls the host and only logs errors, including those that come later: ads must never stop the game. */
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

/**
 * Returns the function that starts the host's ads; undefined on channels without them. Where there are such ads, the
 * game sells nothing.
 */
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
