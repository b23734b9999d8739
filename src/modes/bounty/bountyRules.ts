import { pick, random } from '../../core/chance.ts';
import { getNormalTime } from '../../core/clock/days.ts';
import { spend, TOO_LITTLE } from '../../core/costs.ts';
import { renewed } from '../../core/earlier.ts';
import { type Gain, grant, together } from '../../core/gains.ts';
import { now } from '../../core/now.ts';
import type { BountyRecord } from '../../core/records.ts';
import { isRecord } from '../../core/shape.ts';
import { graded, item } from '../../data/gains.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import { GOALS, HOURS, LETTERS, PRIZE_DRAWS, PRIZES, STAR_ODDS } from './bounties.ts';

/** New ones that wait every day, and how many a letter may bring the board to. */
const DAILY = 7;
const MOST = 20;
/** Diamonds for each bounty that is drawn anew. */
const REDRAW = 10;
const DAY = 24 * 3600;
const MONTH = 30 * DAY;
/** The board calls only for what has been ready for a while, in seconds. */
const PATIENCE = 300;

export interface Bounty {
  stars: number;
  /** Its place in the list of prizes. */
  prize: number;
  /** When it ends, in seconds; 0 until it is accepted. */
  end: number;
  /** Keeps equal ones apart, as long as they live. */
  tag: string;
}

const seconds = (): number => Math.floor(now() / 1000);

/** When it ends if it begins now. */
const endOf = ({ stars }: Bounty): number => seconds() + 3600 * HOURS[stars];

/* The board */

const TEXT = /^([1-7])_(\d+)_(\d+)_(.+)$/;

/** Nothing where the text is damaged. */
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

/** The board has news, or bounties to accept or to claim. Whether the player may see it yet is for its door to know. */
export function bountyWaits(): boolean {
  const saved: unknown = PlayerInfo.questData.xsData;
  if (!isRecord(saved) || saved.new) return true;
  return bounties().some((bounty) => isWaiting(bounty) || secondsLeft(bounty) < -PATIENCE);
}

/** Changes with everything that the board shows, except its clocks. */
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

/** Those that wait get other stars and prizes. */
const redrawn = (list: readonly Bounty[]): Bounty[] =>
  list.map((bounty) => (isWaiting(bounty) ? { ...draw(), tag: bounty.tag } : bounty));

/** The online achievement counts the care for the board, too. */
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

/** What is whole of a saved board; the rest begins anew. */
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

/** True when another month has begun, from this second on: its goals begin anew. */
function renewMonth(board: BountyRecord, start: number): boolean {
  const { endTime, yuedu } = board;
  const month = renewed<Month>(
    { endTime, yuedu },
    {
      name: 'xsData',
      waits: MONTH / DAY,
      dates: (it) => ({ start: 1000 * (it.endTime - MONTH), end: 1000 * it.endTime }),
      moved: (it, { end }) => ({ ...it, endTime: end / 1000 }),
      fresh: () => monthFrom(start),
    },
  );
  Object.assign(board, month);
  return month.endTime !== endTime;
}

/** Whoever comes to the board finds it drawn for the day. */
export function openBoard(): void {
  const { questData } = PlayerInfo;
  const saved: unknown = questData.xsData;
  const board = isRecord(saved) ? restored(saved) : { ...monthFrom(midnight()), quest: [], new: true };
  Object.assign(questData, { xsData: board });
  renewMonth(board, midnight());
  // None accepted while the clock was ahead lasts longer than its hours.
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

/** True when a month has just ended. */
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

/** Each month the four crystals change places. */
export function goalGains(goal: number): Gain[] {
  const { prize, crystals, tickets } = GOALS[goal];
  const crystal = ITEM.soulCrystal + ((PlayerInfo.questData.xsData!.endTime + goal) % 4);
  return [prize, graded(crystal, crystals, 4), item(ITEM.luckyTicket, tickets)];
}

/** Marks it as claimed and gives what it pays. */
export function claimGoal(goal: number): Gain[] {
  const { done, waits } = goalState(goal);
  if (!waits) return [];
  PlayerInfo.questData.xsData!.yuedu[goal] = `b${done}`;
  PlayerInfo.saveUserData('questData');
  return grant(goalGains(goal));
}

/* What the player does */

/** Accepts all that wait, or only one; tells how many. */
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

/** Takes all that have ended from the board, or only one, and gives what they pay. */
export function claim(only?: Bounty): Gain[] {
  const list = bounties();
  const ended = list.filter((bounty) => stateOf(bounty) === 'ended' && (!only || isSame(bounty, only)));
  if (ended.length === 0) return [];
  for (const { stars } of ended) countDone(stars);
  write(list.filter((bounty) => !ended.includes(bounty)));
  return grant(together(ended.map(({ prize }) => PRIZES[prize])));
}

export const countWaiting = (): number => bounties().filter(isWaiting).length;
export const redrawPrice = (): number => REDRAW * countWaiting();

/** Other bounties in place of those that wait; those come first then. Answers why not. */
export function redraw(): string | undefined {
  const price = redrawPrice();
  if (price === 0) return '暂无待接受的悬赏令';
  if (!spend({ kind: 'diamond', num: price })) return TOO_LITTLE.diamond;
  write(redrawn(bounties()).sort((a, b) => a.end - b.end));
  countCare(price);
  return undefined;
}

/** One more bounty for a letter. Answers why not. */
export function useLetter(letter: keyof typeof LETTERS): string | undefined {
  const { id, stars } = LETTERS[letter];
  const list = bounties();
  if (list.length >= MOST) return `悬赏令至多存在${MOST}个`;
  if (!spend({ kind: 'item', id, num: 1 })) return '道具不足';
  write([draw(stars), ...list]);
  return undefined;
}
