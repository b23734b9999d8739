import { afterEach, expect, it, vi } from 'vitest';
import { bridgeAds } from '../../src/host/ads.ts';
import type { Bridge } from '../../src/host/bridge.ts';
import { changeSettings } from '../../src/settings.ts';

afterEach(() => {
  vi.restoreAllMocks();
  changeSettings({});
});

const getSystemInfoSync = () => ({ windowWidth: 400, windowHeight: 800 });

it('places banners of any size at the lower edge, and only logs errors of the host', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  changeSettings({ ttBanner: 'b', ttInsert: 'i' });
  let resize = (_size: { width: number; height: number }) => {};
  const banner = {
    style: { left: 0, top: 0 },
    show: () => Promise.reject('refused'),
    hide: vi.fn(),
    onError() {},
    onResize(listener: typeof resize) {
      resize = listener;
    },
  };
  const createBannerAd = vi.fn((_options: object) => banner);
  const createInterstitialAd = () => {
    throw new Error('no insert');
  };
  const bannerLoaded = vi.fn();
  const bridge: Bridge = { getSystemInfoSync, createBannerAd, createInterstitialAd };
  const ads = bridgeAds('tt', bridge, 'all')!(bannerLoaded);
  expect(createBannerAd.mock.calls).toEqual([
    [{ adUnitId: 'b', adIntervals: 30, style: { width: 300, height: 120, left: 50, top: 680 } }],
  ]);
  resize({ width: 320, height: 100 });
  expect([banner.style, bannerLoaded.mock.calls.length]).toEqual([{ left: 40, top: 700 }, 1]);
  ads.showBanner();
  ads.showInterstitial();
  await new Promise((done) => setTimeout(done));
  expect(warn).toHaveBeenCalledTimes(2);
});
