import { excludesRarest } from '../../core/accountOdds.ts';
import { pick } from '../../core/chance.ts';
import { type Cost, canPay, NOT_ENOUGH, spend } from '../../core/costs.ts';
import { increment } from '../../core/counters.ts';
import { type FixedGain, type Gain, grant } from '../../core/gains.ts';
import { drawFragments, hasAllFragments } from '../../core/matchFragments.ts';
import { addQuestNum } from '../../core/quests.ts';
import { item } from '../../data/gains.ts';
import { ITEM } from '../../data/itemIds.ts';
import {
  FRAGMENT_VIDEOS,
  FRAGMENTS_FOR_TEN,
  type LuckyPrize,
  luckyPrizes,
  SURE_CRYSTALS,
  TOKEN_LOCK,
  TOKENS,
} from '../../data/luckyHouse.ts';
import { Main, PlayerInfo } from '../../singletons.ts';

/** Tabs of the lucky house: prizes for diamonds, prizes for tickets, relic crystals, and match fragments. */
export type LuckyTab = 'chengPao' | 'choujiangquan' | 'shenqi' | 'pvp';
export type Times = 1 | 10;

/** Tokens are the rarest prizes: they summon a god or a demon. */
const isToken = (id: number): boolean => TOKENS.includes(id);

const gainOf = ({ id, num }: LuckyPrize) => item(id, num);

/** Returns the prizes with the odds for this player. New accounts on some channels can't draw tokens yet. */
export function prizesFor(tab: Exclude<LuckyTab, 'pvp'>): readonly LuckyPrize[] {
  const prizes = luckyPrizes[tab];
  return excludesRarest() ? prizes.map((prize) => (isToken(prize.id) ? { ...prize, share: 0 } : prize)) : prizes;
}

/** Draws a prize. The probability of excluded prizes is distributed among the others. */
const drawPrize = (prizes: readonly LuckyPrize[], isExcluded: (id: number) => boolean): LuckyPrize =>
  prizes[pick(prizes.map(({ id, share }) => (isExcluded(id) ? 0 : share)))];

/** Draws ten prizes with exactly one heart and at most one token. Equal prizes are combined. */
function drawTen(prizes: readonly LuckyPrize[]): Gain[] {
  const drawn = new Map<number, number>();
  let excludesTokens = (PlayerInfo.userData.xinwuBase ?? 0) > 0;
  for (let draw = 1; draw <= 10; draw++) {
    const hasHeart = drawn.has(ITEM.heart);
    const isExcluded = (id: number) => (excludesTokens && isToken(id)) || (hasHeart && id === ITEM.heart);
    const { id, num } = draw === 10 && !hasHeart ? { id: ITEM.heart, num: 1 } : drawPrize(prizes, isExcluded);
    excludesTokens ||= isToken(id);
    drawn.set(id, (drawn.get(id) ?? 0) + num);
  }
  return [...drawn].map(([id, num]) => item(id, num));
}

/** Updates `xinwuBase`: the number of draws for which tokens remain excluded. */
function updateTokenLock(times: Times, gains: readonly Gain[]): void {
  const { userData } = PlayerInfo;
  if (gains.some((gain) => gain.kind === 'item' && isToken(gain.id))) userData.xinwuBase = TOKEN_LOCK.again;
  else if (userData.xinwuBase) {
    const left = userData.xinwuBase - times;
    if (left > 0) userData.xinwuBase = left;
    else delete userData.xinwuBase;
  }
}

/** Draws prizes that include hearts and tokens. Single draws never give tokens. */
function drawTokens(tab: 'chengPao' | 'choujiangquan', times: Times): Gain[] {
  const prizes = prizesFor(tab);
  const gains = times === 10 ? drawTen(prizes) : [gainOf(drawPrize(prizes, isToken))];
  updateTokenLock(times, gains);
  return gains;
}

/** Draws relic crystals. Of ten draws, the fourth always gives the guaranteed amount. */
function drawCrystals(times: Times): Gain[] {
  const gains = Array.from({ length: times }, () => gainOf(drawPrize(luckyPrizes.shenqi, () => false)));
  if (times === 10) gains[3].num = SURE_CRYSTALS;
  return gains;
}

/** Price, limits and prizes of a tab. */
interface TabRules {
  cost(times: Times): Cost;
  /** Message for players who can't pay. */
  cannotPayText(times: Times): string;
  /** Returns the reason why drawing isn't possible now, even for players who can pay. */
  refusal?(times: Times): string | undefined;
  draw(times: Times): Gain[];
  /** Seconds that a draw adds to the online-time achievement. */
  seconds: Record<Times, number>;
}

const diamonds = (num: number): Cost => ({ kind: 'diamond', num });

const RULES: Readonly<Record<LuckyTab, TabRules>> = {
  chengPao: {
    cost: (times) => diamonds(times === 10 ? 1800 : 200),
    cannotPayText: () => NOT_ENOUGH.diamond,
    refusal(times) {
      if (PlayerInfo.userData.todyZhanbu >= times) return undefined;
      return times === 10 ? '剩余次数不足10次' : '今日次数已用完';
    },
    draw(times) {
      PlayerInfo.userData.todyZhanbu -= times;
      return drawTokens('chengPao', times);
    },
    seconds: { 1: 30, 10: 120 },
  },
  choujiangquan: {
    cost: (times) => item(ITEM.luckyTicket, times),
    cannotPayText: () => '抽奖券不足！',
    draw: (times) => drawTokens('choujiangquan', times),
    seconds: { 1: 30, 10: 120 },
  },
  shenqi: {
    cost(times) {
      const tickets = item(ITEM.relicTicket, times);
      return canPay(tickets) ? tickets : diamonds(150 * times);
    },
    cannotPayText: (times) => (times === 10 ? '资源不足！' : NOT_ENOUGH.diamond),
    draw: drawCrystals,
    seconds: { 1: 20, 10: 120 },
  },
  pvp: {
    cost: (times) => item(ITEM.points, 10 * times),
    cannotPayText: () => '积分不足！',
    refusal: () => (hasAllFragments() ? '技能和科技已集齐，无法再抽取' : undefined),
    draw(times) {
      increment(PlayerInfo.userData.activity.pvpDrawNum as { 1: string }, 1, times);
      return drawFragments(times === 10 ? FRAGMENTS_FOR_TEN : 1);
    },
    seconds: { 1: 10, 10: 100 },
  },
};

export const costOf = (tab: LuckyTab, times: Times): Cost => RULES[tab].cost(times);

/** Pays for a draw and grants the prizes. Returns them, or an error message. */
export function draw(tab: LuckyTab, times: Times): FixedGain[] | string {
  const rules = RULES[tab];
  const cost = rules.cost(times);
  if (!canPay(cost)) return rules.cannotPayText(times);
  const refusal = rules.refusal?.(times);
  if (refusal) return refusal;
  spend(cost);
  const gains = grant(rules.draw(times));
  addQuestNum('xingyunwu', times);
  PlayerInfo.userData.achievement.onLine += rules.seconds[times];
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
  return gains;
}

/* The video edition gives fragments for watching videos, and free tickets every day. */

const DAILY_TICKETS = 5;

/** Returns how many more videos the player can watch for fragments today. */
export const videosLeft = (): number => FRAGMENT_VIDEOS - (PlayerInfo.userData.pvpAdSuip ?? 0);

/** Returns the reason why the player can't get a fragment for a video now. */
export function videoRefusal(): string | undefined {
  if (hasAllFragments()) return '技能和科技已满，无法再抽取';
  return videosLeft() > 0 ? undefined : `每日最多只能抽取${FRAGMENT_VIDEOS}次`;
}

/** Grants a fragment after the player has watched a video. Returns it, or an error message. */
export function drawForVideo(): Gain[] | string {
  const refusal = videoRefusal();
  if (refusal) return refusal;
  const gains = drawFragments(1);
  PlayerInfo.userData.pvpAdSuip = (PlayerInfo.userData.pvpAdSuip ?? 0) + 1;
  grant(gains);
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
  return gains;
}

/** Grants the free tickets of the day. Returns their number, or 0 if the player has already received them. */
export function claimDailyTickets(): number {
  const { userData } = PlayerInfo;
  if (userData.todyZhanbuTicket) return 0;
  userData.todyZhanbuTicket = 1;
  grant([item(ITEM.luckyTicket, DAILY_TICKETS)]);
  return DAILY_TICKETS;
}
