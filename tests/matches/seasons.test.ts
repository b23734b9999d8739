import { expect, it, onTestFinished, test } from 'vitest';
import { encodeTagNum } from '../../src/core/encoding.ts';
import { ranks, useRanks } from '../../src/core/matchRanks.ts';
import { useNow } from '../../src/core/now.ts';
import { onFailure } from '../../src/engine/failures.ts';
import { markRunning, settle } from '../../src/matches/play/settle.ts';
import { startGame } from '../startGame.ts';

const on = (year: number, month: number, day = 15) => new Date(year, month - 1, day, 12).getTime();

function begin(stars: number, now: number, pvp: object = {}) {
  const game = startGame({ save: { userData: { stage: 260, bestStage: 260 } }, now });
  game.seconds(1);
  const { pvpData } = game.PlayerInfo.userData;
  Object.assign(pvpData, { guide: 0, dwLv: encodeTagNum('dw', stars) }, pvp);
  ranks.season();
  return game;
}
const stands = () => [ranks.season(), ranks.stars(), ranks.last()?.stars, ranks.crowns()];

test('a season ends with its month, even if the player does not open the match lobby', () => {
  const first = begin(140, on(2026, 5));
  first.seconds(1);
  first.host.hide();
  const next = startGame({ storage: first.storage, now: on(2026, 6) });
  next.seconds(1);
  expect(next.PlayerInfo.userData.pvpData.lastStars).toBe(140);
  expect(stands()).toEqual(['S6赛季', 1, 140, 1]);
});

test.each([
  [66, 2026, 0],
  [140, 2026, 1],
  [140, 2027, 1],
])('a season with %i stars that a wrong clock has ended too early goes on with them', (stars, year, crowns) => {
  begin(stars, on(2026, 5));
  const before = stands();
  useNow(() => on(year, 6));
  expect(ranks.stars()).toBe(1);
  useNow(() => on(2026, 5));
  expect(stands()).toEqual(before);
  useNow(() => on(2026, 6));
  expect(stands()).toEqual(['S6赛季', 1, stars, crowns]);
});

it('players who were away for a whole season get no reward', () => {
  begin(66, on(2026, 5));
  useNow(() => on(2026, 7));
  expect(stands()).toEqual(['S7赛季', 1, undefined, 0]);
});

test('a traveller who comes back to the last day of a month keeps the new season', () => {
  begin(66, on(2026, 5));
  useNow(() => new Date(2026, 5, 1).getTime());
  const before = stands();
  useNow(() => new Date(2026, 4, 31, 12).getTime());
  expect(stands()).toEqual(before);
});

test('a season reward that an older version of the game has paid is not paid again', () => {
  begin(5, on(2026, 6), { lastStars: 30, lastGetRank: on(2026, 6, 3) });
  expect(ranks.last()).toMatchObject({ stars: 30, claimed: true });
  useNow(() => on(2026, 7));
  expect(ranks.last()).toMatchObject({ stars: 5, claimed: false });
});

it('players who have never played a match get no season reward', () => {
  begin(1, on(2026, 5), { guide: 1 });
  useNow(() => on(2026, 6));
  expect(ranks.last()).toBeUndefined();
});

test.each([
  ['after midnight counts for the season that has ended', 6, ['S6赛季', 1, 66, 0]],
  ['a season later counts for the new season', 7, ['S7赛季', 2, undefined, 0]],
] as const)('a star card that is used %s', (_, month, state) => {
  begin(66, on(2026, 5));
  settle({} as never, false);
  useNow(() => on(2026, month));
  ranks.keepStar();
  expect(stands()).toEqual(state);
});

it.each([
  ['fails', () => JSON.parse('')],
  ['answers nonsense', () => ({ error: 'busy' })],
])('a service that %s costs no star: the device has counted along', (_, answer) => {
  begin(66, on(2026, 5));
  onFailure(() => {});
  useRanks(new Proxy(ranks, { get: () => answer }));
  onTestFinished(() => {
    useRanks();
    onFailure((error) => {
      throw error;
    });
  });
  settle({} as never, true);
  expect(stands()).toEqual(['S5赛季', 67, undefined, 0]);
  useNow(() => on(2026, 6));
  expect(stands()).toEqual(['S6赛季', 1, 67, 0]);
});

it('each star counts once if a service leaves the counting to the device', () => {
  begin(66, on(2026, 5));
  useRanks({ ...ranks, last: () => undefined });
  onTestFinished(() => useRanks());
  settle({} as never, true);
  expect(ranks.stars()).toBe(67);
});

it('each season of a service is paid, even if the clock was a month ahead at the last claim', () => {
  begin(66, on(2026, 5));
  let season = 'S5赛季';
  useRanks({ ...ranks, season: () => season, last: () => ({ stars: 66, claimed: false }), claimed() {} });
  onTestFinished(() => useRanks());
  useNow(() => on(2026, 6));
  ranks.last();
  ranks.claimed();
  const claimed = [5, 6].map((month) => {
    useNow(() => on(2026, month));
    season = `S${month}赛季`;
    return ranks.last()!.claimed;
  });
  expect(claimed).toEqual([true, false]);
});

test('closing the page during a match counts as a defeat, but only once', () => {
  const first = begin(20, on(2026, 5));
  markRunning({ isDanji: 1 } as never);
  expect(first.PlayerInfo.userData.pvpDJGame).toBe(true);
  first.seconds(1);
  first.host.hide();
  for (const stars of [19, 19]) {
    const next = startGame({ storage: first.storage, now: on(2026, 5) });
    next.seconds(1);
    next.Main.open('pvpWindow');
    next.seconds(1);
    expect([ranks.stars(), next.PlayerInfo.userData.pvpDJGame]).toEqual([stars, undefined]);
    next.host.hide();
  }
});
