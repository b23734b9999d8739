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
import { GOALS, HOURS, LETTERS, PRIZE_DRAWS, PRIZES, STAR_ODDS } from './bounties.ts';

/** Number of bounties that wait on the board each morning. */
const DAILY = 7;
/** Most bounties on the board when a letter adds one. */
const MOST = 20;
/** Diamonds for each waiting bounty that is replaced. */
const REDRAW = 10;
/** Length of a month on the board, in seconds. */
const MONTH = 30 * 24 * 3600;
/** Seconds until a bounty that has ended lights the red point. */
const PATIENCE = 300;

export interface Bounty {
  stars: number;
  /** Index in the list of prizes. */
  prize: number;
  /** Time at which the bounty ends, in seconds since 1970. 0 until the player accepts it. */
  end: number;
  /** Tells equal bounties apart. */
  tag: string;
}

const seconds = (): number => Math.floor(now() / 1000);

/** Returns the end of a bounty that is accepted now. */
const endOf = ({ stars }: Bounty): number => seconds() + 3600 * HOURS[stars];

/* The board */

const TEXT = /^([1-7])_(\d+)_(\d+)_(.+)$/;

/** Returns undefined if the text is damaged. */
function read(text: unknown): Bounty | undefined {
  const found = TEXT.exec(String(text));
  if (!found) return undefined;
  const [stars, prize, end] = found.slice(1, 4).map(Number);
  return prize in PRIZES ? { stars, prize, end, tag: found[4] } : undefined;
}

export function bounties(): Bounty[] {
  const saved: unknown = PlayerInfo.questData.xsData?.quest;
  return (Array.isArray(saved) ? saved : []).flatMap((text) => read(text) ?? []);
}

function write(list: readonly Bounty[]): void {
  PlayerInfo.questData.xsData!.quest = list.map(({ stars, prize, end, tag }) => `${stars}_${prize}_${end}_${tag}`);
  PlayerInfo.saveUserData('questData');
}

export const secondsLeft = ({ end }: Bounty): number => end - now() / 1000;

export const stateOf = (bounty: Bounty): 'waiting' | 'running' | 'ended' =>
  bounty.end === 0 ? 'waiting' : secondsLeft(bounty) > 0 ? 'running' : 'ended';

const isSame = (a: Bounty, b: Bounty): boolean => a.tag === b.tag && a.stars === b.stars && a.prize === b.prize;

const isWaiting = ({ end }: Bounty): boolean => end === 0;

/**
 * Returns true if the board has new bounties, or bounties to accept or to claim. The caller checks whether the player has
 * unlocked the board.
 */
export function bountyWaits(): boolean {
  const saved: unknown = PlayerInfo.questData.xsData;
  if (!isRecord(saved) || saved.new) return true;
  return bounties().some((bounty) => isWaiting(bounty) || secondsLeft(bounty) < -PATIENCE);
}

/** Returns a text that changes whenever the board has to be drawn again. The countdowns update themselves. */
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

/** Adds seconds to the online achievement, which also rewards the use of the board. */
function countCare(time: number): void {
  PlayerInfo.userData.achievement.onLine += time;
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
}

/* The month */

const GOAL_TEXT = /^[ab]\d+$/;

type Month = Pick<BountyRecord, 'endTime' | 'yuedu'>;

const monthFrom = (start: number): Month => ({ endTime: start + MONTH, yuedu: GOALS.map(() => 'a0') });
const midnight = (): number => getNormalTime(now()) / 1000;

/** Returns a saved board with its damaged parts replaced by new ones. */
function restored(saved: Record<string, unknown>): BountyRecord {
  const fresh = monthFrom(midnight());
  const counts = Array.isArray(saved.yuedu) ? saved.yuedu : [];
  return {
    ...saved,
    endTime: Number(saved.endTime) || fresh.endTime,
    quest: Array.isArray(saved.quest) ? saved.quest.filter(read) : [],
    yuedu: fresh.yuedu.map((none, at) => (GOAL_TEXT.test(counts[at]) ? counts[at] : none)),
  };
}

/** Begins the next month at `start`, in seconds, if the last one is over. Returns true if the dates have changed. */
function renewMonth(board: BountyRecord, start: number): boolean {
  const { endTime } = board;
  const state = periodState({ start: 1000 * (endTime - MONTH), end: 1000 * endTime });
  if (state === 'over') Object.assign(board, monthFrom(start));
  if (state === 'misdated') board.endTime = midnight() + MONTH;
  return state !== 'valid';
}

/** Loads the board. On the first visit of a day, draws new bounties. */
export function openBoard(): void {
  const { questData } = PlayerInfo;
  const saved: unknown = questData.xsData;
  const board = isRecord(saved) ? restored(saved) : { ...monthFrom(midnight()), quest: [], new: true };
  Object.assign(questData, { xsData: board });
  renewMonth(board, midnight());
  // A bounty that was accepted while the clock was ahead would end too late.
  const old = bounties().map((it) => ({ ...it, end: Math.min(it.end, endOf(it)) }));
  if (!board.new) {
    write(old);
    return;
  }
  delete board.new;
  const more = Math.max(0, DAILY - old.filter(isWaiting).length);
  write([...Array.from({ length: more }, () => draw()), ...redrawn(old)]);
  if (isRecord(saved)) countCare(60);
}

/** Begins the next month if the last one is over. Returns true if it has. */
export function endMonth(): boolean {
  const changed = renewMonth(PlayerInfo.questData.xsData!, seconds());
  if (changed) PlayerInfo.saveUserData('questData');
  return changed;
}

export const monthLeft = (): number => PlayerInfo.questData.xsData!.endTime - now() / 1000;

export interface GoalState {
  done: number;
  need: number;
  waits: boolean;
  claimed: boolean;
}

export function goalState(goal: number): GoalState {
  const text = PlayerInfo.questData.xsData!.yuedu[goal];
  const [done, claimed, { need }] = [Number(text.slice(1)), text[0] === 'b', GOALS[goal]];
  return { done, need, claimed, waits: !claimed && done >= need };
}

export const goalWaits = (): boolean => GOALS.some((_, goal) => goalState(goal).waits);

/** Returns the reward of a goal. The four kinds of crystals rotate from month to month. */
export function goalGains(goal: number): Gain[] {
  const { prize, crystals, tickets } = GOALS[goal];
  const crystal = ITEM.soulCrystal + ((PlayerInfo.questData.xsData!.endTime + goal) % 4);
  return [prize, graded(crystal, crystals, 4), item(ITEM.luckyTicket, tickets)];
}

/** Marks the goal as claimed and grants its reward. */
export function claimGoal(goal: number): Gain[] {
  const { done, waits } = goalState(goal);
  if (!waits) return [];
  PlayerInfo.questData.xsData!.yuedu[goal] = `b${done}`;
  PlayerInfo.saveUserData('questData');
  return grant(goalGains(goal));
}

/* Actions of the player */

/** Accepts one waiting bounty, or all of them. Returns how many were accepted. */
export function accept(only?: Bounty): number {
  const list = bounties();
  const chosen = list.filter((bounty) => isWaiting(bounty) && (!only || isSame(bounty, only)));
  for (const bounty of chosen) bounty.end = endOf(bounty);
  if (chosen.length > 0) write(list);
  return chosen.length;
}

function countDone(stars: number): void {
  const { yuedu } = PlayerInfo.questData.xsData!;
  const goal = GOALS.findIndex((it) => it.stars === stars);
  if (goal >= 0) yuedu[goal] = yuedu[goal][0] + (goalState(goal).done + 1);
}

/** Removes one bounty that has ended, or all of them, and grants their prizes. */
export function claim(only?: Bounty): Gain[] {
  const list = bounties();
  const ended = list.filter((bounty) => stateOf(bounty) === 'ended' && (!only || isSame(bounty, only)));
  if (ended.length === 0) return [];
  for (const { stars } of ended) countDone(stars);
  write(list.filter((bounty) => !ended.includes(bounty)));
  return grant(mergeGains(ended.map(({ prize }) => PRIZES[prize])));
}

export const countWaiting = (): number => bounties().filter(isWaiting).length;
export const redrawPrice = (): number => REDRAW * countWaiting();

/** Replaces the waiting bounties and moves them to the top. Returns the reason if that isn't possible. */
export function redraw(): string | undefined {
  const price = redrawPrice();
  if (price === 0) return '暂无待接受的悬赏令';
  if (!spend({ kind: 'diamond', num: price })) return NOT_ENOUGH.diamond;
  write(redrawn(bounties()).sort((a, b) => a.end - b.end));
  countCare(price);
  return undefined;
}

/** Spends a letter and adds a bounty. Returns the reason if that isn't possible. */
export function useLetter(letter: keyof typeof LETTERS): string | undefined {
  const { id, stars } = LETTERS[letter];
  const list = bounties();
  if (list.length >= MOST) return `悬赏令至多存在${MOST}个`;
  if (!spend({ kind: 'item', id, num: 1 })) return '道具不足';
  write([draw(stars), ...list]);
  return undefined;
}
