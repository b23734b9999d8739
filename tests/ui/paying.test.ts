/*
 * Checks the button that sells for a price or for a video, along with the dialog that follows a
 * failed video. `begin` adds a button to a running game with a given number of diamonds. `watch`
 * goes on to tap a video button and holds back the video's answer, so that a test can choose how
 * it ends. The tests then count rewards, payments and messages, above all when something happens
 * twice.
 */
import { afterEach, expect, it, vi } from 'vitest';
import type { Cost } from '../../src/core/costs.ts';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import type { Label } from '../../src/engine/label.ts';
import type { Node } from '../../src/engine/node.ts';
import { BuyButton } from '../../src/ui/buyButton.ts';
import type { VideoOptions } from '../../src/ui/video.ts';
import { startGame } from '../startGame.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

function begin(diamonds = 100) {
  const world = startGame({ save: { userData: { diamond: encodeNum(diamonds) } } });
  world.seconds(1.5);
  const button = world.Main.node.add(new BuyButton());
  button.order = 5;
  return Object.assign(world, {
    button,
    owned: () => decodeNum(world.PlayerInfo.userData.diamond),
  });
}

it('sells for the price that it shows, which is red while the player has too little', () => {
  const { button, Global, tap, frames, tips, owned } = begin();
  const sold = vi.fn();
  const colour = () => (button.children[1].children[0] as Label).colour;
  button.sell({ kind: 'diamond', num: 60 }, sold, { suffix: '刷新' });
  const white = colour();
  expect(button.text).toBe('60 刷新');
  tap(button);
  frames(1);
  expect([sold.mock.calls.length, owned(), colour() === white]).toEqual([1, 40, false]);
  tap(button);
  expect([sold.mock.calls.length, owned(), tips]).toEqual([1, 40, ['钻石不足！']]);
  // The price equals the 40 diamonds that are left, which is enough. `sell` sets the colour at
  // once, without a frame.
  button.sell({ kind: 'diamond', num: 40 }, sold);
  expect(colour()).toBe(white);
  button.sell({ kind: 'diamond', num: 60 }, sold);
  // The balance rises from 40 to 60, and the next frame turns the price white without another call
  // of `sell`.
  Global.diamondChange(20);
  frames(1);
  expect(colour()).toBe(white);
});

it.each<[Cost, string]>([
  [{ kind: 'gold', num: { unit: 9, value: 1 } }, '金币不足！'],
  [{ kind: 'gem', num: 1e6 }, '水晶不足！'],
  [{ kind: 'item', id: 1008, num: 1 }, '道具不足！'],
])('a message says what the player has too little of: %o', (cost, text) => {
  const { button, tap, tips } = begin();
  const sold = vi.fn();
  button.sell(cost, sold);
  tap(button);
  expect([tips, sold.mock.calls.length]).toEqual([[text], 0]);
});

/** Taps a button that offers a video. The test decides how the video ends, by calling `end`. */
function watch(diamonds: number, options?: VideoOptions) {
  const world = begin(diamonds);
  const earned = vi.fn();
  let end: (result?: 0 | 1 | 2) => void = () => {};
  // Keeps the answer callback instead of showing a video. Result 1 means watched to the end, 2
  // closed early, and 0 or none that the video failed.
  const requested = vi.spyOn(world.AD, 'showRewardAd').mockImplementation((answer) => {
    end = answer!;
  });
  world.button.sellForVideo(earned, options);
  world.tap(world.button);
  // Looks up the dialog at each call, so it can only be used while that is open.
  const part = (name: string): Node => world.game.adFailTipNode!.find(name)!;
  // The arrow function reads `end` when it is called. Passing `end` itself would hand out the
  // empty function from before the tap or an outdated answer.
  return Object.assign(world, { earned, requested, part, end: (result?: 0 | 1 | 2) => end(result) });
}

it('rewards and counts a video that was watched to its end, and a double tap starts only one video', () => {
  const { button, tap, requested, end, earned, PlayerInfo } = watch(0);
  // The first video has no answer yet, so this tap must be ignored. After the answer, the button
  // works again.
  tap(button);
  expect(requested).toHaveBeenCalledTimes(1);
  end(1);
  expect([earned.mock.calls.length, PlayerInfo.userData.todyAdTimes]).toEqual([1, 1]);
  tap(button);
  expect(requested).toHaveBeenCalledTimes(2);
});

it('a player who closes a video early gets a message and no reward', () => {
  const { end, earned, tips } = watch(0, { unfinished: '看完视频才能开启' });
  end(2);
  expect([earned.mock.calls.length, tips]).toEqual([0, ['看完视频才能开启']]);
});

it('uses the second video source if there is one, and rewards each video only once', () => {
  const { host, end, earned, game, seconds } = watch(100, { diamonds: true });
  // Reports success twice, yet only one reward may follow, and the dialog must not appear.
  const secondVideo = (done: () => void) => {
    done();
    done();
  };
  Object.assign(host.overlay, { secondVideo });
  end(0);
  seconds(1);
  expect([earned.mock.calls.length, game.adFailTipNode]).toEqual([1, undefined]);
});

it('the player can pay diamonds instead of watching a video, and pays only once', () => {
  const { end, earned, part, tap, frames, seconds, owned, game, PlayerInfo } = watch(80, { diamonds: true });
  end();
  // After 14 frames the dialog does not accept taps yet, so this one costs nothing.
  frames(14);
  tap(part('buy'));
  expect(owned()).toBe(80);
  seconds(1);
  // The price is 40 and the player has 80, so a second payment would be possible. Only the dialog
  // itself can prevent it.
  tap(part('buy'));
  tap(part('buy'));
  expect([owned(), earned.mock.calls.length]).toEqual([40, 1]);
  seconds(1);
  expect([owned(), earned.mock.calls.length, game.adFailTipNode]).toEqual([40, 1, undefined]);
  expect(PlayerInfo.questData.costDiamond[0]).toBe(40);
});

it('the dialog stays open if the player no longer has enough diamonds', () => {
  const { end, earned, part, tap, seconds, tips, Global } = watch(40, { diamonds: true });
  end(0);
  seconds(1);
  // The offer was made with exactly 40 diamonds. At 39 the tap must check the balance again and
  // refuse.
  Global.diamondChange(-1);
  tap(part('buy'));
  seconds(1);
  expect([tips, earned.mock.calls.length]).toEqual([['钻石不足！'], 0]);
  tap(part('close'));
  seconds(1);
  expect(earned).not.toHaveBeenCalled();
});

// One diamond below the price of 40, or no offer at all, leaves only the close button, which then
// stands in the centre.
it.each<[string, number, VideoOptions]>([
  ['too few', 39, { diamonds: true }],
  ['no offer', 40, {}],
])('the dialog has no button to pay diamonds: %s', (_why, diamonds, options) => {
  const { end, part, seconds } = watch(diamonds, options);
  end(0);
  seconds(1);
  expect([part('buy').active, part('close').x]).toEqual([false, 0]);
});
