/*
 * Spoils data that a window needs, opens the window, and checks that the player gets an error
 * message and no window stays behind. The last test removes the announcement instead, and expects
 * a window that still opens and closes. The spies sit on shared tables, so they are undone after
 * every test.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { encodeNum } from '../../src/core/encoding.ts';
import { eventTables } from '../../src/data/events.ts';
import { onFailure } from '../../src/engine/failures.ts';
import { pageEvents } from '../../src/events/currentEvents.ts';
import type { Button } from '../../src/ui/button.ts';
import { startGame } from '../startGame.ts';

afterEach(() => {
  vi.restoreAllMocks();
  onFailure((error) => {
    throw error;
  });
});

const NOON = new Date(2027, 0, 1, 12).getTime();
const DAY = 24 * 3600 * 1000;

function play() {
  const xy = { start: NOON - DAY, end: NOON + DAY, signGeted: [], questGeted: {}, boxBuy: [encodeNum(0), 0] };
  const userData = { stage: 300, bestStage: 300, xy: xy as never };
  const world = startGame({ now: NOON, settings: { payGame: true, cantPay: false }, save: { userData } });
  world.seconds(2);
  return world;
}

const fail = () => {
  throw new Error('spoilt');
};
/**
 * The getter itself throws, so whatever reads this table while a window is being built fails.
 */
const spoilNotice = () => vi.spyOn(eventTables, 'repeating', 'get').mockImplementation(fail);

it.each([
  ['activity', spoilNotice],
  ['noticeNode', spoilNotice],
  [
    'activityPage',
    () => void vi.spyOn(pageEvents.find(({ name }) => name === 'dayOnLine')!.rewards, 'title').mockImplementation(fail),
  ],
  [
    'xuyuan',
    ({ PlayerInfo }: ReturnType<typeof play>) => void Reflect.deleteProperty(PlayerInfo.userData.xy!, 'signGeted'),
  ],
] as const)('%s closes with an error message if it cannot be built', (name, spoil) => {
  // The game starts before the data is spoilt, so it is the opening of the window that meets the
  // error.
  const world = play();
  const { Main, game, seconds, tips } = world;
  // The failure is provoked on purpose, so it must not fail the test.
  onFailure(() => {});
  spoil(world);
  Main.open(name as 'activityPage', 'dayOnLine');
  seconds(1);
  // The set lets the message appear more than once, but allows no other tip.
  expect([game[name], new Set(tips)]).toEqual([undefined, new Set(['页面加载出错，请尝试重启'])]);
  expect(Main.covered).toBe(false);
});

it('the announcement window opens even if there is no announcement', () => {
  const { notice, ...quiet } = eventTables.repeating;
  // Here the table is replaced before the start, so the game runs without an announcement from the
  // beginning.
  vi.spyOn(eventTables, 'repeating', 'get').mockReturnValue(quiet);
  const { Main, game, seconds, tap } = play();
  Main.open('noticeNode');
  seconds(1);
  const button = game.noticeNode!.find('noticeGiftBtn') as Button;
  expect([game.noticeNode!.find('none')!.active, button.text]).toEqual([true, '关闭']);
  tap(button);
  seconds(1);
  expect(game.noticeNode).toBeUndefined();
});
