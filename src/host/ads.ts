import { settings } from '../settings.ts';
import { type Bridge, type BridgeBanner, type BridgeInterstitial, type HostName, systemOf } from './bridge.ts';
import type { Channel } from './channel.ts';

/** Ads that the host itself shows over the game. */
export interface HostAds {
  showBanner(): void;
  hideBanner(): void;
  showInterstitial(): void;
}

/** Creates the host's ads. `bannerLoaded` is called whenever a new banner has been loaded. */
export type StartAds = (bannerLoaded: () => void) => HostAds;

const logFailure = (error: unknown): void => console.warn('ad fail', error);

/** Calls the host and only logs errors, including those that come later: ads must never stop the game. */
function callHost<T>(action: () => T): T | undefined {
  try {
    const result = action();
    Promise.resolve(result).catch(logFailure);
    return result;
  } catch (error) {
    logFailure(error);
    return undefined;
  }
}

const INITIAL_SIZE = { width: 300, height: 120 };

function createBanner(bridge: Bridge, adUnitId: string, bannerLoaded: () => void): BridgeBanner | undefined {
  if (!adUnitId || !bridge.createBannerAd) return undefined;
  const { windowWidth, windowHeight } = systemOf(bridge);
  const placeOf = ({ width, height }: typeof INITIAL_SIZE) => ({
    left: (windowWidth - width) / 2,
    top: windowHeight - height,
  });
  const style = { ...INITIAL_SIZE, ...placeOf(INITIAL_SIZE) };
  const banner = bridge.createBannerAd({ adUnitId, adIntervals: 30, style });
  banner.onError(logFailure);
  banner.onResize((size) => {
    Object.assign(banner.style, placeOf(size));
    bannerLoaded();
  });
  return banner;
}

function createInterstitial(bridge: Bridge, adUnitId: string): BridgeInterstitial | undefined {
  if (!adUnitId) return undefined;
  const interstitial = bridge.createInterstitialAd?.({ adUnitId });
  interstitial?.onError(logFailure);
  return interstitial;
}

/**
 * Returns the function that starts the host's ads; undefined on channels without them. Where there are such ads, the
 * game sells nothing.
 */
export function bridgeAds(name: HostName, bridge: Bridge, kind: Channel['ads']): StartAds | undefined {
  if (kind === 'none') return undefined;
  return (bannerLoaded) => {
    const banner = callHost(() =>
      createBanner(bridge, name === 'qq' ? settings.qqBanner : settings.ttBanner, bannerLoaded),
    );
    const interstitial = kind === 'all' ? callHost(() => createInterstitial(bridge, settings.ttInsert)) : undefined;
    return {
      showBanner: () => callHost(() => banner?.show()),
      hideBanner: () => callHost(() => banner?.hide()),
      showInterstitial: () => callHost(() => interstitial?.show()),
    };
  };
}
