import { describe, expect, it, onTestFinished } from 'vitest';
import { decodeNum, decodeTagNum, encodeNum, encodeTagNum } from '../../src/core/encoding.ts';
import { ranks, setServerResult, useRanks } from '../../src/core/matchRanks.ts';
import { hasLevelBox, hasMatchesRedDot, hasSeasonReward } from '../../src/core/matchRewards.ts';
import { useNow } from '../../src/core/now.ts';
import type { PvpRecord } from '../../src/core/records.ts';
import { seasonRewards } from '../../src/data/matchRewards.ts';
import { matchSkills, matchTechs } from '../../src/data/matchSkills.ts';
import { after } from '../../src/engine/clock.ts';
import { Label } from '../../src/engine/label.ts';
import { defaultServices, useServices } from '../../src/host/services.ts';
import type { LevelRow } from '../../src/matches/rewards/levelRow.ts';
import { rewardOf } from '../../src/matches/rewards/rewardRules.ts';
import type { Button } from '../../src/ui/button.ts';
import { startGame } from '../startGame.ts';

const NOON = new Date(2027, 0, 10, 12).getTime();
const DECEMBER = 11;

interface Player {
  level?: number;
  taken?: number;
  /** Stars in the season that is running when the game starts. */
  stars?: number;
  pvpData?: Partial<PvpRecord>;
  now?: number;
  payGame?: boolean;
  bestStage?: number;
}

function begin({ level = 1, taken = 0, stars = 1, pvpData, now = NOON, payGame = false, bestStage = 250 }: Player) {
  const match = {
    ...{ month: DECEMBER, guide: 0, dwLv: encodeTagNum('dw', stars) },
    ...{ lv: encodeTagNum('lv', level - 1), lvGetedIndex: encodeTagNum('gi', taken - 1) },
    ...pvpData,
  } as PvpRecord;
  const userData = { stage: 250, bestStage, diamond: encodeNum(0), pvpData: match };
  const world = startGame({ save: { userData }, settings: { payGame }, now });
  const { Main, PlayerInfo, game, seconds, tap } = world;
  seconds(1);
  const user = PlayerInfo.userData;
  const find = (name: string) => game.giftWindow!.find(name)!;
  return Object.assign(world, {
    user,
    find,
    open(tab?: 'season') {
      Main.open('giftWindow', tab);
      seconds(1);
    },
    take(box: number) {
      const rows = find('levels').find('content')!.children as LevelRow[];
      const isRow = (one: LevelRow) => one.children.some((part) => part instanceof Label && part.text === `${box}级`);
      const row = rows.find((one) => one.active && isRow(one));
      if (!row?.claimButton.active) return false;
      tap(row.claimButton);
      seconds(1);
      game.getGiftItem?.close();
      seconds(1);
      return true;
    },
    fragments: () =>
      [user.pvpData.skillSuip, user.pvpData.bdSuip].flatMap(Object.values).reduce((sum, n) => sum + decodeTagNum(n), 0),
  });
}

/** Owns every skill and technology except for one, which needs this many more fragments. */
const almostAll = (missing: number): Partial<PvpRecord> => ({
  skillHave: Object.keys(matchSkills).map(Number),
  bdHave: Object.keys(matchTechs)
    .map(Number)
    .filter((id) => id !== 9),
  bdSuip: { 9: encodeTagNum('sp', matchTechs[9].fragments! - missing) },
});

describe('the boxes for match levels', () => {
  it('are opened in order, each with its number of fragments', () => {
    const { open, take, tips, fragments, user } = begin({ level: 12, taken: 9 });
    const before = fragments();
    open();
    expect(hasLevelBox()).toBe(true);
    expect([take(9), take(11), take(13)]).toEqual([false, true, false]);
    expect([tips, fragments() - before]).toEqual([['请先领取前面的奖励'], 0]);
    for (const level of [10, 11, 12]) expect(take(level)).toBe(true);
    expect([fragments() - before, decodeTagNum(user.pvpData.lvGetedIndex), hasLevelBox()]).toEqual([5, 11, false]);
  });

  it('only contain missing fragments, or diamonds if nothing is missing', () => {
    const { open, take, user, storage } = begin({ level: 42, taken: 40, payGame: true, pvpData: almostAll(1) });
    open();
    take(41);
    expect([decodeTagNum(user.pvpData.bdSuip[9]), decodeNum(user.diamond)]).toEqual([matchTechs[9].fragments, 0]);
    take(42);
    expect(decodeNum(user.diamond)).toBe(500);
    const later = startGame({ storage, now: NOON, settings: { payGame: true } });
    later.seconds(1);
    const { pvpData, diamond } = later.PlayerInfo.userData;
    expect([decodeTagNum(pvpData.lvGetedIndex), decodeNum(diamond)]).toEqual([41, 500]);
  });
});

describe('the season reward', () => {
  it.each([
    [9, '青铜'],
    [10, '白银'],
    [30, '铂金'],
    [60, '钻石'],
    [104, '大师'],
    [105, '王者'],
    [104 + 24, '王者'],
    [104 + 25, '王者25星以上'],
  ])('for %i stars is that of %s', (stars, name) =>
    expect(seasonRewards[rewardOf({ stars, claimed: false })].name).toBe(name),
  );

  it('is higher for the best 20 players, if they are in the top tier', () => {
    const names = [105, 104].map((stars) => seasonRewards[rewardOf({ stars, place: 20, claimed: false })].name);
    expect(names).toEqual(['最强王者', '大师']);
  });

  it('can be taken once, until the next season has ended', () => {
    const { open, find, tap, seconds, user, game } = begin({ stars: 30 });
    open('season');
    const button = find('dwGiftButton') as Button;
    expect([button.text, hasSeasonReward()]).toEqual(['领取', true]);
    for (let again = 0; again < 2; again++) {
      tap(button);
      seconds(1);
      game.getGiftItem?.close();
      seconds(1);
      expect([decodeNum(user.diamond), button.text, hasSeasonReward()]).toEqual([6666, '本赛季已领', false]);
    }
    useNow(() => new Date(2027, 1, 3).getTime());
    expect(hasSeasonReward()).toBe(true);
    useNow(() => new Date(2027, 3, 3).getTime());
    expect(hasSeasonReward()).toBe(false);
  });

  type Reply = (action: string, answer: (reply?: unknown) => void) => void;
  it.each<[what: string, getResponse: Reply, shown: string, won: number, tips: string[]]>([
    [
      'pays by its own count',
      (action, answer) => answer([action === 'pvp_getZhouGift' ? { zhouDw: 60 } : { zhouDw: 60, can: 1 }]),
      '钻石',
      7777,
      [],
    ],
    [
      'refuses',
      (action, answer) => answer(action === 'pvp_getZhouGift' ? [{}] : [{ zhouDw: 60, can: 1 }]),
      '钻石',
      0,
      ['您已领取过了'],
    ],
    [
      'falls silent',
      (action, answer) => action === 'pvp_getLastGetDate' && answer([{ zhouDw: 60, can: 1 }]),
      '钻石',
      0,
      ['网络连接超时，请重试'],
    ],
    [
      'is too busy to grant it',
      (action, answer) =>
        answer(action === 'pvp_getZhouGift' ? ({ error: 'busy' } as never) : [{ zhouDw: 60, can: 1 }]),
      '钻石',
      0,
      ['网络连接超时，请重试'],
    ],
    [
      'grants it late',
      (action, answer) => {
        if (action === 'pvp_getZhouGift') after(2.5, () => answer([{ zhouDw: 60 }]));
        else answer([{ zhouDw: 60, can: 1 }]);
      },
      '钻石',
      7777,
      ['网络连接超时，请重试'],
    ],
    ['never answers', () => {}, '铂金', 6666, []],
    ['answers nonsense', (_, answer) => answer([{ zhouDw: '60', can: 1 }]), '铂金', 6666, []],
  ])('with a service that %s', (_, reply, shown, won, expectedTips) => {
    useServices({ ...defaultServices, getResponse: (action, _params, answer) => reply(action, answer) });
    onTestFinished(() => {
      useServices();
      setServerResult();
    });
    const { open, find, tap, seconds, user, tips } = begin({ stars: 30 });
    open('season');
    expect((find('dwGiftNowDw') as Label).text).toContain(shown);
    tap(find('dwGiftButton'));
    seconds(3);
    expect([decodeNum(user.diamond), tips]).toEqual([won, expectedTips]);
  });

  it('is paid once and by rank, even if a service never registers the claim', () => {
    useRanks({ ...ranks, last: () => ({ stars: 106, place: null as never, claimed: false }), claimed() {} });
    onTestFinished(() => useRanks());
    const { open, find, tap, seconds, game, user } = begin({});
    open('season');
    for (let taps = 0; taps < 2; taps++) {
      tap(find('dwGiftButton'));
      seconds(1);
      game.getGiftItem?.close();
      seconds(1);
    }
    expect(decodeNum(user.diamond)).toBe(10_000);
  });

  it('cannot be taken in the first hours of a month', () => {
    const { open, find, tap, user, tips, Global } = begin({ stars: 30, now: new Date(2027, 0, 1, 7, 50).getTime() });
    Global.test = false;
    open('season');
    tap(find('dwGiftButton'));
    expect([tips, decodeNum(user.diamond), hasSeasonReward()]).toEqual([['今日8:00后可领取'], 0, false]);
  });
});

it('a red dot leads to the matches as soon as they are unlocked', () => {
  const calls = [249, 250].map((bestStage) => {
    begin({ bestStage });
    return hasMatchesRedDot();
  });
  expect(calls).toEqual([false, true]);
});
