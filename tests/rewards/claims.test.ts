/*
 * Checks that a reward cannot be collected twice when its claim is triggered a second time before
 * the screen has changed. One rich save satisfies the conditions of many features at once. Each
 * case prepares a claim in a fresh game, and the test runs it twice in a row with no frame in
 * between, comparing text snapshots of what the player owns before, after the first and after the
 * second call. A last test covers the daily limit for fragments.
 */
import { expect, it } from 'vitest';
import type { WindowName } from '../../src/contracts/windows.ts';
import { encodeNum, encodeTagNum, ONE, ZERO } from '../../src/core/encoding.ts';
import type { PvpRecord, Records, UserData } from '../../src/core/records.ts';
import { claimReward, type RewardList } from '../../src/core/rewardList.ts';
import { noticeRewards } from '../../src/events/centre/noticeRules.ts';
import { pageEvents } from '../../src/events/currentEvents.ts';
import { draw, layersOf } from '../../src/events/double/doubleDraws.ts';
import { doubleEvent } from '../../src/events/double/doubleRules.ts';
import { luxuryRewards } from '../../src/events/luxury/luxuryRules.ts';
import { layerRewards, tierRewards } from '../../src/events/stones/stonesRules.ts';
import { buyValueChest, valueChest } from '../../src/events/wish/chests.ts';
import { exchange, questRewards, signInRewards } from '../../src/events/wish/wishRules.ts';
import { takeBox, takeSeason } from '../../src/matches/rewards/rewardRules.ts';
import { claim as claimBounties, claimGoal as claimMonth } from '../../src/modes/bounty/bountyRules.ts';
import { claimDailyTickets, drawForVideo } from '../../src/modes/lucky/luckyDraws.ts';
import { claimDailyBread } from '../../src/pets/petUpgrades.ts';
import { resetRelics } from '../../src/pets/relicRules.ts';
import { endTravel, startTravel } from '../../src/pets/travelRules.ts';
import { claimOffline } from '../../src/rewards/offlineRules.ts';
import { quests } from '../../src/rewards/quests/questRules.ts';
import { claimSalary, salaryOf } from '../../src/rewards/rank/salaryRules.ts';
import { claimDailyShare, goals } from '../../src/rewards/shareRewards.ts';
import { claimSign } from '../../src/rewards/signInRules.ts';
import type { Button } from '../../src/ui/button.ts';
import { startGame } from '../startGame.ts';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
/** At a mealtime, on a day on which all events are running. */
const NOW = new Date(2025, 0, 22, 12, 30).getTime();
const MIDNIGHT = new Date(2025, 0, 22).getTime();
/**
 * Runs from yesterday to tomorrow, so the events that use it in the save are open at NOW.
 */
const PERIOD = { start: MIDNIGHT - DAY, end: MIDNIGHT + DAY };

const items = Object.entries({ 1009: 9, 1023: 99, 1036: 999 }).map(([id, num]) => ({
  id: Number(id),
  num: encodeNum(num),
}));

/** A player who can claim everything at once. */
const user: Partial<UserData> = {
  stage: 300,
  bestStage: 300,
  lastLoginDayTime: MIDNIGHT,
  diamond: encodeNum(50_000),
  gem: encodeNum(50_000),
  bag: { items, boxs: [], equips: [], activity: [] },
  todyShared: true,
  rankMoneyTime: 1,
  newPlayerGiftGeted: false,
  newPlayerGiftTipTimes: 1,
  mrhl: { d: 0, n: ONE, geted: [], geted68: ONE, geted128: ZERO },
  xy: { ...PERIOD, signGeted: [], questGeted: {}, boxBuy: [ZERO, 0], pao: 232 },
  actZS: { ...PERIOD, lcGeted: [], q: ZERO, cz: encodeNum(30), free: ZERO },
  pet: { id: 0, lv: encodeNum(60), exp: encodeNum(900), equip: {}, havePets: [0], sq1: encodeNum(2) } as never,
  pvpData: {
    ...{ lv: encodeTagNum('lv', 11), lvGetedIndex: encodeTagNum('gi', -1), dwLv: encodeTagNum('dw', 1) },
    ...{ month: -12, lastStars: 30, guide: 0 },
  } as PvpRecord,
};
/**
 * The end time is in seconds while NOW is in milliseconds, hence the division. It lies 999 seconds
 * ahead, so the period is still running.
 */
const questData = {
  killNum: [9999, 0],
  xsData: { endTime: NOW / 1000 + 999, quest: [`4_33_${MIDNIGHT / 1000}_abc`], yuedu: ['a50', 'a0', 'a0', 'a0'] },
} as unknown as Records['questData'];

/**
 * Every case starts from a deep copy of the shared save, so nothing claimed in one game can leak
 * into the next. The two payment settings are kept opposite to each other.
 */
function begin(payGame: boolean) {
  const shareData = { s1: { num: 1, done: 0 } } as Records['shareData'];
  const save = { userData: user, questData, shareData };
  const world = startGame({ save: structuredClone(save), now: NOW, settings: { payGame, cantPay: !payGame } });
  world.seconds(1);
  // Every video is finished immediately.
  world.AD.showRewardAd = (answer) => answer?.(1);
  return world;
}
type World = ReturnType<typeof begin>;

/** Returns everything that the player can own or start, as a text. */
function owned({ PlayerInfo }: World): string {
  // Covers the currencies, bag, pet and match data as well as cannons and quests. A flag stored
  // elsewhere in the user data is not compared, so a claim must change something in this list to
  // count as granted.
  const { money, diamond, gem, suiPian, bag, pvpData, pet, owed } = PlayerInfo.userData;
  return JSON.stringify([
    money,
    diamond,
    gem,
    suiPian,
    bag,
    pvpData,
    pet,
    owed,
    PlayerInfo.boxData,
    PlayerInfo.questData,
  ]);
}

/**
 * Works in two steps. The list is read only after the game has started, because it can depend on
 * the player, and both claims then use the same list, as two fingers on the same screen would.
 */
const rewardOf =
  (list: () => RewardList, at = 0) =>
  () => {
    const rewards = list();
    return () => claimReward(rewards, at);
  };
/**
 * Searches the events when the case is prepared, not when the table is built, since no game is
 * running then.
 */
const eventOf = (name: string) => () => pageEvents.find((event) => event.name === name)!.rewards;

/** Returns the handler of a button, which a second finger can still trigger while the window closes. */
const pressed = (name: WindowName, button: string) => (world: World) => {
  // The cast lets one call open windows by a variable name, without the arguments that the typed
  // signature may ask for.
  (world.Main.open as (name: WindowName) => void)(name);
  world.seconds(3);
  // Takes the handler itself instead of tapping, so it can be called again even when a tap would
  // no longer reach the button.
  const { tapped } = world.game[name]!.find(button) as Button;
  return tapped;
};

/**
 * Prepare sets up the world and returns the claim, which the test calls twice. The flag selects a
 * game with payments, which some events need.
 */
type Case = [name: string, prepare: (world: World) => () => unknown, payGame?: true];

it.each<Case>([
  ['a meal', rewardOf(eventOf('dayGift'))],
  ['a tier of an event', rewardOf(eventOf('xinshou')), true],
  ['the gift of the news', rewardOf(() => noticeRewards)],
  ['a luxury day', rewardOf(() => luxuryRewards), true],
  ['a gift for a large payment', rewardOf(() => luxuryRewards, 20), true],
  ['a day of the wish', rewardOf(() => signInRewards), true],
  ['a quest of the wish', rewardOf(() => questRewards, 3), true],
  ['the cannon that was wished for', () => exchange, true],
  [
    'a chest of the wish',
    () => {
      // The price is read once, so both purchases name the same one even if the chest on offer
      // changes after the first.
      const { price } = valueChest();
      return () => buyValueChest(price);
    },
    true,
  ],
  ['a layer of stones', rewardOf(() => layerRewards), true],
  ['stones for payments', rewardOf(() => tierRewards), true],
  ['a double card', () => () => draw(layersOf(doubleEvent()!)![0]), true],
  ['a daily quest', rewardOf(() => quests, 2)],
  ['signing in', () => claimSign],
  ['the gift for sharing', () => claimDailyShare],
  ['a goal of friends', rewardOf(() => goals)],
  ['the salary', () => () => claimSalary(salaryOf(1))],
  [
    'hours away',
    ({ PlayerInfo }) => {
      // Sets the three hours that the claim below names, so that there is something to collect.
      PlayerInfo.timeData.away = 3;
      return () => claimOffline(3);
    },
  ],
  ['bread for the pet', () => claimDailyBread],
  ['a travel', () => startTravel],
  [
    'what a travel brings',
    ({ PlayerInfo }) => {
      // Two hours of travel are counted and the start lies three hours back, so the journey is
      // ready to end.
      Object.assign(PlayerInfo.userData.pet, { youliTime: 7200, yt: NOW - 3 * HOUR });
      return endTravel;
    },
  ],
  ['crystals of relics', () => resetRelics],
  ['tickets of the lucky house', () => claimDailyTickets],
  ['a bounty', () => claimBounties],
  ['a month of bounties', () => () => claimMonth(0)],
  ['the box of a level', () => () => takeBox(0)],
  ['the reward of a season', () => takeSeason],
  ['the gift for newcomers', pressed('getNewPlayerGift', 'adBtn')],
  ['help after a defeat', pressed('getHelpfullGift', 'adBtn')],
  ['a gift for a boss', pressed('getBossGift', 'getBtn')],
])('%s is granted once, even if two fingers claim it', (_, prepare, payGame = undefined) => {
  const world = begin(Boolean(payGame));
  const claim = prepare(world);
  // Taken after the preparation, so that changes made by opening a window or setting a field are
  // not mistaken for the reward.
  const before = owned(world);
  claim();
  const after = owned(world);
  // Without this check, a claim that is refused from the start would pass as well, because the
  // second comparison would find no difference either.
  expect(after).not.toBe(before);
  claim();
  expect(owned(world)).toBe(after);
});

it('videos bring no more fragments than the daily limit', () => {
  const { PlayerInfo } = begin(false);
  // A count of 999 is beyond the daily limit, so the draw must return the message about the limit
  // instead of fragments.
  PlayerInfo.userData.pvpAdSuip = 999;
  expect(drawForVideo()).toMatch('每日最多');
});
