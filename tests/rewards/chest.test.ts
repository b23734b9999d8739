/*
 * Checks the window that opens chests and shows the drawn cannons: single openings, skipping, the
 * results list, sounds and the extra cannons for a video. A helper starts a game and opens the
 * window with a fixed list of draws, so no result depends on chance. Tests then tap its parts, let
 * time pass, and compare texts, owned cannons and how often the closing callback ran.
 */
import { expect, it } from 'vitest';
import { encodeNum } from '../../src/core/encoding.ts';
import type { Node } from '../../src/engine/node.ts';
import { startGame } from '../startGame.ts';

/**
 * Drawn lists the items in the order of opening, and light is the number of level 1 cannons owned
 * beforehand. The crazy state is replaced before the window opens, so the window sees it from the
 * start.
 */
function open(drawn: readonly number[], { crazy = 0, light = 1 }: { crazy?: 0 | 1 | 2; light?: number } = {}) {
  const boxData = { haveBoxType1: Array.from({ length: light }, () => ({ lv: 1 })) };
  const game = startGame({
    save: { userData: { bestStage: 99, stage: 99, gem: encodeNum(0) }, boxData },
  });
  game.seconds(3);
  game.game.getCreazyType = () => crazy;
  let closed = 0;
  game.Main.open('getItemNode', 'pao', drawn, { closed: () => closed++ });
  const part = (name: string) => game.game.getItemNode!.find(name) as Node & { text: string; enabled: boolean };
  const tap = (name: string, seconds: number) => {
    game.tap(part(name));
    game.seconds(seconds);
  };
  const { boxData: own } = game.PlayerInfo;
  return {
    game,
    tips: game.tips,
    part,
    tap,
    closed: () => closed,
    // Counts both kinds of cannons, so a test sees an addition to either list.
    owned: () => own.haveBoxType1.length + own.haveBoxType2.length,
  };
}

it('items come out one by one, then all of them are shown, with equal ones combined', () => {
  const { game, part, tap, closed } = open([211, 105, 105]);
  const left = () => part('lastNumLb').text;
  expect(left()).toBe('剩余3次');
  tap('boxSp', 1);
  expect([left(), part('resuletNode').active]).toEqual(['剩余2次', false]);
  // A second tap during the animation opens the next chest as soon as possible, but only one.
  tap('boxSp', 0.3);
  tap('boxSp', 0.3);
  expect(left()).toBe('剩余1次');
  game.seconds(2.5);
  expect([left(), part('resuletNode').active]).toEqual(['剩余0次', true]);
  // The two items 105 share one entry beside 211, so three draws make two entries.
  expect(part('listNode').children.length).toBe(2);
  tap('getBtnNode', 0.1);
  expect([game.game.getItemNode, closed()]).toEqual([undefined, 1]);
});

it('can be skipped while a chest opens, and closed before the last card has arrived', () => {
  const { game, part, tap, closed } = open([105, 106]);
  // The skip comes 0.2 seconds into the first opening, so the results must appear without waiting
  // for it or for the second chest.
  tap('boxSp', 0.2);
  tap('skipBtn', 0.5);
  expect([part('resuletNode').active, part('listNode').children.length]).toEqual([true, 2]);
  tap('getBtnNode', 3);
  // The long wait after closing gives leftover animations time to finish. They must not run the
  // callback a second time.
  expect([game.game.getItemNode, closed()]).toEqual([undefined, 1]);
});

it('after a skip, a large chest plays one opening sound, and a fanfare when its best card has arrived', () => {
  // Nine equal items and a better one: right after the skip a single opening sound has played
  // instead of ten, and the fanfare is still to come.
  const { game, tap } = open([...Array(9).fill(105), 112]);
  tap('skipBtn', 0.05);
  expect([game.audio.effects.giftOut, game.audio.effects.prize]).toEqual([1, undefined]);
  game.seconds(2);
  expect([game.audio.effects.giftOut, game.audio.effects.prize]).toEqual([1, 1]);
});

it.each([
  [[105], 1],
  [Array(10).fill(105), 2],
])('after a draw of %j, a video adds %i more, once', (drawn, more) => {
  const { game, part, tap, owned } = open(drawn);
  tap('skipBtn', 0.5);
  const before = owned();
  // Any answer but 1 means that the video gives no reward. With 2 nothing is added and the button
  // stays usable for another attempt.
  game.AD.showRewardAd = (done) => done?.(2);
  tap('adBtnNode', 0.5);
  expect([owned(), part('adBtnNode').enabled]).toEqual([before, true]);
  game.AD.showRewardAd = (done) => done?.(1);
  tap('adBtnNode', 0.5);
  tap('adBtnNode', 0.5);
  // The second tap after a successful video adds nothing: one card brings one more cannon, ten
  // cards bring two, and then the button is disabled.
  expect([owned(), part('adBtnNode').enabled]).toEqual([before + more, false]);
});

// The extra cannons must fit into 48 places. With 47 taken one more is possible but two are not,
// and with 48 taken not even one.
it.each([
  [47, 1, true],
  [48, 1, false],
  [47, 2, false],
])('with %i light cannons in the merge grid, a video can add %i more: %s', (light, more, isOffered) => {
  const { part, owned } = open(Array(more === 1 ? 1 : 10).fill(105), { light });
  expect(owned()).toBeGreaterThanOrEqual(light);
  expect(part('adBtnNode').enabled).toBe(isOffered);
});

it('the crazy state already includes extra cannons: it says so, and offers no video', () => {
  const { part, tap, tips } = open([105, 106], { crazy: 2 });
  tap('skipBtn', 0.5);
  expect([part('adBtnNode').active, tips]).toEqual([false, ['疯狂状态-额外获得炮台']]);
});
