import { afterEach, expect, it, vi } from 'vitest';
import { PAGE } from '../../src/data/pages.ts';
import { onFailure } from '../../src/engine/failures.ts';
import { kit } from '../../src/host/kit.ts';
import type { Settings } from '../../src/settings.ts';
import { startGame } from '../startGame.ts';

afterEach(() => {
  vi.restoreAllMocks();
  onFailure((error) => {
    throw error;
  });
});

/** Starts a game on a host that has its own advertising. */
function begin(bannerCloseTime = 0, settings: Partial<Settings> = {}) {
  const world = startGame({
    save: { userData: { bestStage: 20 }, insertAdData: { bannerCloseTime } },
    settings: { payGame: true, ...settings },
  });
  const ads = { showBanner: vi.fn(), hideBanner: vi.fn(), showInterstitial: vi.fn() };
  const startAds = vi.fn((_onBanner: () => void) => ads);
  world.host.startAds = startAds;
  world.seconds(1.5);
  return Object.assign(world, {
    ads,
    startAds,
    /** Reports that a banner has loaded. */
    showLoadedBanner: () => startAds.mock.calls[0][0](),
  });
}

type Answers = Parameters<typeof kit.showVideo>[1];

it.each<[string, (answers: Answers) => void, result: 0 | 1 | 2]>([
  ['watched, then reported as closed', ({ success, cancel }) => [success(), cancel()], 1],
  ['closed early, then reported as a success', ({ success, cancel }) => [cancel(), success()], 2],
  ['failed', ({ fail }) => fail(), 2],
  ['not available', ({ none }) => none(), 0],
  ['blocked', () => Promise.reject(new Error('no script')), 2],
])('the result of a video is reported once, after the video has closed: %s', async (_how, play, result) => {
  const { AD, audio, seconds } = begin();
  onFailure(() => {});
  const answer = vi.fn();
  vi.spyOn(kit, 'showVideo').mockImplementation((_place, answers) => {
    expect(audio.suspended).toBe(true);
    return play(answers);
  });
  AD.showRewardAd(answer);
  await new Promise((done) => setTimeout(done));
  expect([answer.mock.calls.length, audio.suspended]).toEqual([0, false]);
  seconds(1);
  expect(answer.mock.calls).toEqual([[result]]);
});

it('a video that the host never ends is given up after the player has returned', () => {
  const { AD, audio, host, seconds } = begin();
  vi.spyOn(kit, 'showVideo').mockImplementation(() => {});
  const answer = vi.fn();
  AD.showRewardAd(answer);
  // The video is still loading, and the game can be touched.
  AD.touched();
  seconds(5);
  expect(AD.lookAdIng).toBe(true);
  host.hide();
  host.show();
  seconds(60);
  expect(answer).not.toHaveBeenCalled();
  AD.touched();
  seconds(2);
  expect(answer.mock.calls).toEqual([[2]]);
  expect([AD.lookAdIng, audio.suspended]).toEqual([false, false]);
});

it('hosts with their own advertising sell nothing and show banners below windows', () => {
  const { AD, Global, Main, ads, startAds, showLoadedBanner, seconds } = begin();
  AD.init();
  expect([Global.payGame, startAds.mock.calls.length]).toEqual([false, 1]);
  Main.open('yesOrNo', { title: '提示', text: '' });
  seconds(1);
  showLoadedBanner();
  expect([ads.showBanner.mock.calls.length, ads.hideBanner.mock.calls.length]).toEqual([1, 0]);
  AD.showInsert();
  expect(ads.showInterstitial).not.toHaveBeenCalled();
  Global.ttShowAD = true;
  AD.showInsert();
  expect(ads.showInterstitial).toHaveBeenCalled();
});

it.each([
  ['research', ({ bottom }) => bottom.btnEvent(undefined, PAGE.research)],
  ['ranking', ({ bottom }) => bottom.btnEvent(undefined, PAGE.ranking)],
  ['runes', ({ Main }) => Main.open('stoneNode')],
] as [string, (world: ReturnType<typeof begin>) => void][])(
  'an interstitial is requested whenever %s opens, also the first time',
  (_name, open) => {
    const world = begin();
    const { ads, bottom, game, Global, seconds } = world;
    Global.ttShowAD = true;
    for (const times of [1, 2]) {
      open(world);
      seconds(1);
      expect(ads.showInterstitial).toHaveBeenCalledTimes(times);
      game.stoneNode?.close();
      bottom.btnEvent(undefined, PAGE.battle);
      seconds(1);
    }
  },
);

it("the noAd setting turns the host's advertising off, and nothing is sold either", () => {
  const { Global, startAds } = begin(0, { noAd: true });
  expect([Global.payGame, startAds.mock.calls]).toEqual([false, []]);
});

it('no banner appears once the player has closed five in a day, or if its window has closed', () => {
  const { AD, ads, showLoadedBanner } = begin(5);
  AD.showBanner();
  expect(ads.showBanner).not.toHaveBeenCalled();
  showLoadedBanner();
  expect(ads.hideBanner).toHaveBeenCalled();
});
