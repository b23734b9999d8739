import { pick, random } from '../../core/chance.ts';
import { getNormalTime } from '../../core/clock/days.ts';
import { NOT_ENOUGH, spend } from '../../core/costs.ts';
import { type Gain, grant, mergeGains } from '../../core/gains.ts';
import { now } from '../../core/now.ts';
import { periodState } from '../../core/period.ts';
import type { BountyRecord } from '../../core/records.ts';
import { isRecord } from '../../core/shape.ts';
import { graded, item } from '../../data/gains.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import { GOALS, HOURS, LETTERS, PRIZE_DRAWS, PRIZES, STAR_ODDS } from './bountyTables.ts';

/** Number of bounties that the player can accept at the start of each day. */
const DAILY_BOUNTIES = 7;
/** Maximum number of bounties on the board. Letters can't add more. */
const MAX_BOUNTIES = 20;
/** Price in diamonds for each bounty that is drawn again. */
const REDRAW_PRICE = 10;
/** Duration of the monthly goals, in seconds. */
const MONTH_SECONDS = 30 * 24 * 3600;
/** Seconds after the end of a bounty until the board gets a red dot for it. */
const RED_DOT_DELAY = 300;

export interface Bounty {
  stars: number;
  /** Index in the list of prizes. */
  prize: number;
  /** Time at which the bounty ends, in seconds since 1970. 0 until the player accepts it. */
  end: number;
  /** Tells equal bounties apart. */
  tag: string;
}

/** Returns the current time in seconds. */
const nowInSeconds = (): number => Math.floor(now() / 1000);

/** Returns the end of a bounty that is accepted now. */
const endOf = ({ stars }: Bounty): number => nowInSeconds() + 3600 * HOURS[stars];

/* The board */

/** Bounties are saved as texts: stars, prize, end and tag. */
const BOUNTY_FORMAT = /^([1-7])_(\d+)_(\d+)_(.+)$/;

/** Returns undefined if the text is damaged. */
function parseBounty(text: unknown): Bounty | undefined {
  const match = BOUNTY_FORMAT.exec(String(text));
  if (!match) return undefined;
  const [stars, prize, end] = match.slice(1, 4).map(Number);
  return prize in PRIZES ? { stars, prize, end, tag: match[4] } : undefined;
}

export function bounties(): Bounty[] {
  const saved: unknown = PlayerInfo.questData.xsData?.quest;
  return (Array.isArray(saved) ? saved : []).flatMap((text) => parseBounty(text) ?? []);
}

function saveBounties(list: readonly Bounty[]): void {
  PlayerInfo.questData.xsData!.quest = list.map(({ stars, prize, end, tag }) => `${stars}_${prize}_${end}_${tag}`);
  PlayerInfo.saveUserData('questData');
}

export const secondsLeft = ({ end }: Bounty): number => end - now() / 1000;

const isWaiting = ({ end }: Bounty): boolean => end === 0;

export function stateOf(bounty: Bounty): 'waiting' | 'running' | 'ended' {
  if (isWaiting(bounty)) return 'waiting';
  return secondsLeft(bounty) > 0 ? 'running' : 'ended';
}

const isSameBounty = (a: Bounty, b: Bounty): boolean => a.tag === b.tag && a.stars === b.stars && a.prize === b.prize;

/** Returns whether there are bounties to accept or to claim. The caller checks whether the player has unlocked them. */
export function hasBountyRedDot(): boolean {
  const saved: unknown = PlayerInfo.questData.xsData;
  if (!isRecord(saved) || saved.new) return true;
  return bounties().some((bounty) => isWaiting(bounty) || secondsLeft(bounty) < -RED_DOT_DELAY);
}

/** Returns a text that changes whenever the window has to update the board. The countdowns update themselves. */
export function boardState(): string {
  const { quest, yuedu, endTime } = PlayerInfo.questData.xsData!;
  const ended = bounties().filter((bounty) => stateOf(bounty) === 'ended').length;
  return `${quest} ${yuedu} ${endTime} ${ended}`;
}

/* Draws */

function draw(stars = 1 + pick(STAR_ODDS)): Bounty {
  const { from, odds } = PRIZE_DRAWS[stars];
  const tag = Math.floor(random() * 36 ** 3)
    .toString(36)
    .padStart(3, '0');
  return { stars, prize: from + pick(odds), end: 0, tag };
}

/** Gives the waiting bounties other stars and prizes. */
const redrawn = (list: readonly Bounty[]): Bounty[] =>
  list.map((bounty) => (isWaiting(bounty) ? { ...draw(), tag: bounty.tag } : bounty));

/** Adds seconds to the online-time achievement, which also rewards the use of the board. */
function addOnlineTime(seconds: number): void {
  PlayerInfo.userData.achievement.onLine += seconds;
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
}

/* The month */

/** Progress of a monthly goal: "a" and the number of completed bounties. "b" replaces the "a" once it is claimed. */
const GOAL_FORMAT = /^[ab]\d+$/;

type Month = Pick<BountyRecord, 'endTime' | 'yuedu'>;

const monthFrom = (start: number): Month => ({ endTime: start + MONTH_SECONDS, yuedu: GOALS.map(() => 'a0') });
const midnight = (): number => getNormalTime(now()) / 1000;

/** Returns a saved board with its damaged parts replaced by new ones. */
function repaired(saved: Record<string, unknown>): BountyRecord {
  const fresh = monthFrom(midnight());
  const counts = Array.isArray(saved.yuedu) ? saved.yuedu : [];
  return {
    ...saved,
    endTime: Number(saved.endTime) || fresh.endTime,
    quest: Array.isArray(saved.quest) ? saved.quest.filter(parseBounty) : [],
    yuedu: fresh.yuedu.map((empty, index) => (GOAL_FORMAT.test(counts[index]) ? counts[index] : empty)),
  };
}

/** Begins the next month at `start`, in seconds, if the last one is over. Returns whether the dates have changed. */
function renewMonth(board: BountyRecord, start: number): boolean {
  const { endTime } = board;
  const state = periodState({ start: 1000 * (endTime - MONTH_SECONDS), end: 1000 * endTime });
  if (state === 'over') Object.assign(board, monthFrom(start));
  if (state === 'misdated') board.endTime = midnight() + MONTH_SECONDS;
  return state !== 'valid';
}

/** Loads the board. On the first visit of a day, draws new bounties. */
export function openBoard(): void {
  const { questData } = PlayerInfo;
  const saved: unknown = questData.xsData;
  const board = isRecord(saved) ? repaired(saved) : { ...monthFrom(midnight()), quest: [], new: true };
  Object.assign(questData, { xsData: board });
  renewMonth(board, midnight());
  // Correct bounties that were accepted while the device clock was ahead: they would end too late.
  const kept = bounties().map((bounty) => ({ ...bounty, end: Math.min(bounty.end, endOf(bounty)) }));
  if (!board.new) {
    saveBounties(kept);
    return;
  }
  delete board.new;
  const missing = Math.max(0, DAILY_BOUNTIES - kept.filter(isWaiting).length);
  saveBounties([...Array.from({ length: missing }, () => draw()), ...redrawn(kept)]);
  if (isRecord(saved)) addOnlineTime(60);
}

/** Begins the next month if the last one is over. Returns whether the dates have changed. */
export function endMonth(): boolean {
  const changed = renewMonth(PlayerInfo.questData.xsData!, nowInSeconds());
  if (changed) PlayerInfo.saveUserData('questData');
  return changed;
}

/** Returns the seconds until the monthly goals are reset. */
export const monthLeft = (): number => PlayerInfo.questData.xsData!.endTime - now() / 1000;

interface GoalState {
  done: number;
  need: number;
  claimable: boolean;
  claimed: boolean;
}

export function goalState(goal: number): GoalState {
  const text = PlayerInfo.questData.xsData!.yuedu[goal];
  const { need } = GOALS[goal];
  const done = Number(text.slice(1));
  const claimed = text.startsWith('b');
  return { done, need, claimed, claimable: !claimed && done >= need };
}

export const hasClaimableGoal = (): boolean => GOALS.some((_, goal) => goalState(goal).claimable);

/** Returns the reward of a goal. The four kinds of crystals rotate from month to month. */
export function goalGains(goal: number): Gain[] {
  const { prize, crystals, tickets } = GOALS[goal];
  const crystal = ITEM.soulCrystal + ((PlayerInfo.questData.xsData!.endTime + goal) % 4);
  return [prize, graded(crystal, crystals, 4), item(ITEM.luckyTicket, tickets)];
}

/** Marks a goal as claimed and grants its reward. Returns an empty list if it can't be claimed. */
export function claimGoal(goal: number): Gain[] {
  const { done, claimable } = goalState(goal);
  if (!claimable) return [];
  PlayerInfo.questData.xsData!.yuedu[goal] = `b${done}`;
  PlayerInfo.saveUserData('questData');
  return grant(goalGains(goal));
}

/* Actions of the player */

/** Accepts one waiting bounty, or all of them. Returns how many were accepted. */
export function accept(only?: Bounty): number {
  const list = bounties();
  const chosen = list.filter((bounty) => isWaiting(bounty) && (!only || isSameBounty(bounty, only)));
  for (const bounty of chosen) bounty.end = endOf(bounty);
  if (chosen.length > 0) saveBounties(list);
  return chosen.length;
}

/** Counts a completed bounty towards the monthly goal for its stars. */
function countCompleted(stars: number): void {
  const { yuedu } = PlayerInfo.questData.xsData!;
  const goal = GOALS.findIndex((row) => row.stars === stars);
  if (goal >= 0) yuedu[goal] = yuedu[goal][0] + (goalState(goal).done + 1);
}

/** Removes one bounty that has ended, or all of them, and grants their prizes. */
export function claim(only?: Bounty): Gain[] {
  const list = bounties();
  const ended = list.filter((bounty) => stateOf(bounty) === 'ended' && (!only || isSameBounty(bounty, only)));
  if (ended.length === 0) return [];
  for (const { stars } of ended) countCompleted(stars);
  saveBounties(list.filter((bounty) => !ended.includes(bounty)));
  return grant(mergeGains(ended.map(({ prize }) => PRIZES[prize])));
}

export const countWaiting = (): number => bounties().filter(isWaiting).length;
export const redrawPrice = (): number => REDRAW_PRICE * countWaiting();

/** Replaces the waiting bounties and moves them to the top. Returns the reason if that isn't possible. */
export function redraw(): string | undefined {
  const price = redrawPrice();
  if (price === 0) return '暂无待接受的悬赏令';
  if (!spend({ kind: 'diamond', num: price })) return NOT_ENOUGH.diamond;
  saveBounties(redrawn(bounties()).sort((a, b) => a.end - b.end));
  addOnlineTime(price);
  return undefined;
}

/** Spends a letter and adds a bounty. Returns the reason if that isn't possible. */
export function useLetter(letter: keyof typeof LETTERS): string | undefined {
  const { id, stars } = LETTERS[letter];
  const list = bounties();
  if (list.length >= MAX_BOUNTIES) return `悬赏令至多存在${MAX_BOUNTIES}个`;
  if (!spend({ kind: 'item', id, num: 1 })) return '道具不足';
  saveBounties([draw(stars), ...list]);
  return undefined;
}
