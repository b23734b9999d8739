/*
 * Checks the battle pass: the rewards of its levels, the change of season, the quests that give
 * experience and the exchange of coins for prizes. A helper starts a game far enough along to have
 * the pass, then writes the wanted season values into the live record, which the imported
 * functions read and change. Experience from quests raises levels, levels give coins and other
 * items, and coins pay for the exchange. The season tests start several games from one storage,
 * because the change of season is handled when a game starts.
 */
import { describe, expect, it } from 'vitest';
import { useRandom } from '../../src/core/chance.ts';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import type { SeasonRecord } from '../../src/core/records.ts';
import { passRewards } from '../../src/data/battlePass.ts';
import type { Label } from '../../src/engine/label.ts';
import type { Node } from '../../src/engine/node.ts';
import { exchange } from '../../src/modes/pass/exchange.ts';
import { buyLevel, claim, claimAll, gainExp, hasClaimableLevel, levelsLeft } from '../../src/modes/pass/levels.ts';
import { claimQuest, hasClaimableQuest } from '../../src/modes/pass/quests.ts';
import type { Button } from '../../src/ui/button.ts';
import { type StartOptions, startGame } from '../startGame.ts';

/**
 * A season as the tests write it, with plain numbers in the fields that the game stores encoded.
 */
type Season = Partial<Omit<SeasonRecord, 'lv' | 'exp' | 'todyExp' | 'quest'>> & {
  lv?: number;
  exp?: number;
  todyExp?: number;
  quest?: Partial<Record<keyof SeasonRecord['quest'], number>>;
};

/** Starts a game in which the battle pass is unlocked, with these items in the bag. */
function begin(
  { lv = 1, exp = 0, todyExp = 0, quest = {}, ...plain }: Season = {},
  items: Record<number, number> = {},
) {
  const options: StartOptions = { save: { userData: { bestStage: 190, stage: 190 } } };
  const game = startGame(options);
  game.seconds(1);
  const { userData } = game.PlayerInfo;
  const season = userData.zhanling;
  // The record is filled after the start, so fields that a test leaves out keep the values the
  // game gave them. Counts are encoded first, since the rules decode them.
  const counts = Object.entries(quest).map(([key, count]) => [key, encodeNum(count)]);
  Object.assign(season, plain, { lv: encodeNum(lv), exp: encodeNum(exp), todyExp: encodeNum(todyExp) });
  Object.assign(season.quest, Object.fromEntries(counts));
  for (const [id, num] of Object.entries(items)) game.Global.addBagItemById('items', Number(id), num);
  return { game, userData, season, held: game.held };
}

const packs = (gains: readonly { id: number; num: number }[]) => gains.map(({ id, num }) => [id, num]);

describe('levels', () => {
  it.each([
    [
      1,
      [1016, 20],
      [
        [1009, 1],
        [1015, 1],
      ],
    ],
    [54, [1012, 1], [[1016, 5]]],
    [55, [1016, 5], [[1016, 10]]],
    [199, [1016, 5], [[1016, 10]]],
    [200, [1016, 5], [[1016, 10]]],
    [201, [1016, 5], [[1016, 5]]],
    [300, [1016, 5], [[1016, 10]]],
  ])('rewards of level %i', (level, basic, advanced) => {
    // The advanced reward is 10 coins at levels 199 and 200, 5 at level 201 and 10 again at level
    // 300, so it doesn't simply grow with the level.
    const rewards = passRewards(level);
    expect([packs([rewards.basic]), packs(rewards.advanced)]).toEqual([[basic], advanced]);
  });

  it('give each reward once, and the advanced ones after the player has used a card', () => {
    const { game, season, held } = begin({ lv: 3 }, { 1017: 1 });
    // Level 1 gives 20 coins, and levels 2 and 3 together give another 20. Level 4 isn't reached
    // yet and gives nothing. The record counts from 0, so these three levels end up as 0, 1 and 2.
    expect(packs(claim([1]))).toEqual([[1016, 20]]);
    expect(claim([4])).toEqual([]);
    expect(hasClaimableLevel()).toBe(true);
    expect(packs(claimAll())).toEqual([[1016, 20]]);
    expect(hasClaimableLevel()).toBe(false);
    game.Main.open('zhanling');
    game.seconds(1);
    game.tap(game.game.zhanling!.find('unlock')!);
    // Using the card opens a second row of rewards with its own list, h_geted. Levels whose basic
    // reward is already taken become claimable once more.
    expect([season.jinJie, held(1017), hasClaimableLevel()]).toEqual([1, 0, true]);
    expect(packs(claimAll())).toEqual([
      [1009, 1],
      [1015, 1],
      [1002, 1],
      [1007, 2],
    ]);
    expect(claimAll()).toEqual([]);
    expect([season.geted, season.h_geted, held(1016), held(1007)]).toEqual([[0, 1, 2], [0, 1, 2], 40, 2]);
  });

  it.each([
    [1, 1500, 4500, 4, 0],
    [299, 0, 4000, 300, 0],
    [5, 100, 200, 5, 300],
  ])('level %i with %i experience after gaining %i more', (lv, exp, gained, level, rest) => {
    // A level takes 2,000 experience. In the first row 1,500 and 4,500 make 6,000, which is three
    // levels with nothing left. In the second row level 300 is reached after 2,000, and the other
    // 2,000 are lost.
    const { season } = begin({ lv, exp });
    gainExp(gained);
    expect([decodeNum(season.lv), decodeNum(season.exp)]).toEqual([level, rest]);
  });

  it('can be bought ten times a day, up to the maximum level', () => {
    const { userData, season } = begin({ lv: 290, exp: 700 });
    userData.diamond = encodeNum(80 * 10 + 79);
    // Each level costs 80 diamonds, so ten of them leave 79 of the 879 and end at level 300.
    for (let left = 9; left >= 0; left--) expect([buyLevel(), levelsLeft()]).toEqual([undefined, left]);
    // Both the daily limit and the maximum level apply here, and the limit is reported. With the
    // limit lifted, the maximum level is reported before the missing diamonds. The refusals change
    // nothing, and the 700 experience survive the bought levels.
    expect(buyLevel()).toBe('每日最多购买升级10次');
    season.todyLvUp = undefined;
    expect(buyLevel()).toBe('战令等级已满，无法再升级');
    season.lv = encodeNum(20);
    expect(buyLevel()).toBe('钻石不足！');
    expect([decodeNum(season.lv), decodeNum(season.exp), decodeNum(userData.diamond)]).toEqual([20, 700, 79]);
  });
});

describe('the end of a season', () => {
  const midnight = new Date(2026, 5, 20).getTime();
  /** Coins in the rewards of the first forty levels. */
  const coins = Array.from({ length: 40 }, (_, index) => passRewards(index + 1))
    .flatMap(({ basic, advanced }) => [basic, ...advanced])
    .reduce((sum, { id, num }) => sum + (id === 1016 ? num : 0), 0);
  // Runs a game from one minute before the end of season 4 to one minute after it, with the pass
  // at level 40 and the advanced rewards unlocked.
  const lastMinute = (bestStage: number) => {
    const season = { index: 4, jinJie: 1, lv: encodeNum(40), end: new Date(midnight).toISOString() };
    const userData = { bestStage, stage: bestStage, zhanling: season as SeasonRecord };
    const game = startGame({ save: { userData }, now: midnight - 60_000 });
    game.seconds(120);
    return game;
  };

  it('is handled at the next start of the game, which grants unclaimed rewards once', () => {
    const { PlayerInfo, storage, host } = lastMinute(190);
    expect(PlayerInfo.userData.zhanling).toMatchObject({ index: 4, lv: encodeNum(40) });
    claim([1]);
    host.hide();
    // The first start adds what was left after the claim of level 1, so the coins match the full
    // sum of forty levels, and a note explains the gift. The second start must show no note and
    // the same number of coins.
    for (const shown of [true, false]) {
      const next = startGame({ storage, now: midnight + 90_000 });
      next.seconds(4);
      expect(next.PlayerInfo.userData.zhanling).toMatchObject({ index: 5, jinJie: 0, lv: encodeNum(1), geted: [] });
      expect(next.held(1016)).toBe(coins);
      const note = next.game.getGiftItem?.find('desc2') as Label | undefined;
      expect(note?.text).toBe(shown ? '上赛季没来得及领取的奖励' : undefined);
      next.host.hide();
    }
  });

  it('gives nothing to players who haven’t unlocked the battle pass', () => {
    const { storage, host } = lastMinute(100);
    host.hide();
    const next = startGame({ storage, now: midnight + 3_600_000 });
    next.seconds(4);
    // The season still moves on to 5, but the bag stays empty, even though the saved record had
    // level 40.
    expect([next.PlayerInfo.userData.zhanling.index, next.PlayerInfo.userData.bag.items]).toEqual([5, []]);
  });
});

describe('quests', () => {
  it('give experience for each completion and keep the remaining progress', () => {
    const { season } = begin({ exp: 1700, quest: { kill: 250, online: 1500, stage: 9 } });
    expect(hasClaimableQuest()).toBe(true);
    // Killing 250 uses up two times 100 and gives 400 experience: 1,700 become 2,100, which is one
    // level and 100 left over. The online quest then uses 1,200, leaves 300 and adds another 400,
    // so no level is gained.
    expect(claimQuest('kill')).toEqual({ levels: 1 });
    expect(claimQuest('online')).toEqual({ levels: 0 });
    expect(claimQuest('stage')).toEqual({ refusal: '任务未达到要求' });
    expect([season.quest.kill, season.quest.online, season.exp, season.todyExp].map(decodeNum)).toEqual([
      50, 300, 500, 800,
    ]);
    expect(hasClaimableQuest()).toBe(false);
  });

  it('give no more experience than the daily limit', () => {
    const { season } = begin({ todyExp: 4900, quest: { compose: 100, kill: 100 } });
    claimQuest('compose');
    // Just 100 experience fit below the daily limit of 5,000, yet the whole progress of the quest
    // is used up.
    expect([season.quest.compose, season.exp, season.todyExp].map(decodeNum)).toEqual([0, 100, 5000]);
    expect([claimQuest('kill'), hasClaimableQuest()]).toEqual([{ refusal: '当日可获取经验已满' }, false]);
    // Unlocking the advanced rewards raises the daily limit, so the refused quest can now be
    // claimed.
    season.jinJie = 1;
    expect([claimQuest('kill'), hasClaimableQuest()]).toEqual([{ levels: 0 }, false]);
  });

  it('can be claimed until level 300 is reached', () => {
    const { season } = begin({ lv: 299, quest: { kill: 100 } });
    expect(hasClaimableQuest()).toBe(true);
    season.lv = encodeNum(300);
    expect([hasClaimableQuest(), claimQuest('kill')]).toEqual([false, { refusal: '战令等级已满' }]);
    // A refusal at the maximum level leaves the progress of the quest untouched.
    expect(decodeNum(season.quest.kill)).toBe(100);
  });
});

describe('exchange', () => {
  /** The random source always draws the second prize of a box, so each top prize is a guaranteed one. */
  it.each([
    ['zhuque', 48, 3, 1015, 2],
    ['zhuque', 40, 60, 1015, 4],
    ['zhuque', 51, 48, 1015, 0],
    ['xuanwu', 45, 5, 1002, 40],
    ['xuanwu', 0, 49, 1002, 0],
  ] as const)('guaranteed prizes of %s, with %i bought before and %i now', (offer, bought, count, top, sure) => {
    const { season, held } = begin({}, { 1016: 1000 });
    season.duihuan[offer] = bought;
    useRandom(() => 0.1);
    const gains = exchange(offer, count)!;
    // The top prize is guaranteed at every fiftieth box, counted across purchases. From 48 to 51
    // the count passes 50 once and gives 2 of item 1015, from 40 to 100 it reaches 50 and 100 and
    // gives 4, and from 51 to 99 it meets no multiple.
    expect(gains.find(({ id }) => id === top)?.num ?? 0).toBe(sure);
    expect([season.duihuan[offer], held(1016)]).toEqual([bought + count, 1000 - 10 * count]);
  });

  it('takes nothing if coins are missing or the limit is reached', () => {
    const { season, held } = begin({}, { 1016: 65 });
    expect(exchange('xuanwu', 7)).toBeUndefined();
    // An offer can also be named by its item id. Three of item 1002 cost 60 of the 65 coins, while
    // seven boxes at 10 each were too many.
    expect(packs(exchange(1002, 3)!)).toEqual([[1002, 3]]);
    season.duihuan.baihu = 50;
    expect(exchange('baihu', 1)).toBeUndefined();
    expect([season.duihuan, held(1016)]).toMatchObject([{ xuanwu: 0, 1002: 3, baihu: 50 }, 5]);
  });
});

it('a player with too few coins is led to the quests', () => {
  const { game, userData } = begin({ quest: { kill: 100 } }, { 1016: 25 });
  const part = (name: string) => game.game.zhanling!.find(name)!;
  const tap = (node: Node) => {
    game.tap(node);
    game.seconds(1);
  };
  game.Main.open('zhanling');
  game.seconds(1);
  tap(part('tab2'));
  tap(part('duihuan').find('buy')!);
  const { passExchange } = game.game;
  const plus = passExchange!.find('count')!.children.at(-1)!;
  // The player can pay for two boxes. A third one can still be selected, but no fourth.
  for (let i = 0; i < 3; i++) tap(plus);
  expect((passExchange!.find('buyBtn') as Button).text).toBe('30购买');
  // Three boxes cost 30 coins, but the player has 25. Instead of buying, the button opens a window
  // that leads to the quests, and the count of bought boxes stays at 0.
  tap(passExchange!.find('buyBtn')!);
  expect(userData.zhanling.duihuan.zhuque).toBe(0);
  tap(game.game.buyPassLevel!.find('questBtn')!);
  tap(part('quest').find('claim')!);
  expect(decodeNum(userData.zhanling.exp)).toBe(200);
});
