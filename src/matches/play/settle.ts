import { spend } from '../../core/costs.ts';
import { increment } from '../../core/counters.ts';
import { addMatchExperience, matchLevel, maxMatchLevel } from '../../core/matchLevel.ts';
import { ranks } from '../../core/matchRanks.ts';
import { addQuestNum } from '../../core/quests.ts';
import type { PvpRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { hasVipFeature } from '../../core/vip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import type { MatchRecord } from '../core/entry.ts';
import type { MissedResult } from '../net/missedResult.ts';
import type { MatchId } from '../net/protocol.ts';

const WIN_EXPERIENCE = 5;

/** Match experience for a win. VIP perks double or triple it. */
const winExperience = (): number =>
  WIN_EXPERIENCE * (hasVipFeature('tripleExperience') ? 3 : hasVipFeature('doubleExperience') ? 2 : 1);

/** Rank, experience and match level that a match has changed. */
export interface Settlement {
  stars: readonly [before: number, after: number];
  experience: number;
  levels: readonly [before: number, after: number];
}

/** Returns the field of `pvpData` that marks this match as running. */
const runningFieldOf = ({ isDanji }: MatchRecord) => (isDanji ? 'fights' : 'online');

function updatePvpData(changes: Partial<PvpRecord>): void {
  Object.assign(PlayerInfo.userData.pvpData, changes);
  PlayerInfo.saveUserData('userData');
}

function clearRunning(kind: ReturnType<typeof runningFieldOf>): void {
  const { userData } = PlayerInfo;
  delete userData.pvpData[kind];
  if (kind === 'fights') delete userData.pvpDJGame;
  PlayerInfo.saveUserData('userData');
}

/** Marks a match as running: if the page is closed from now on, the player has left it. */
export function markRunning(record: MatchRecord, matchId: MatchId = 1): void {
  if (record.isDanji) PlayerInfo.userData.pvpDJGame = true;
  // `guide: 0` turns the lobby tutorial off. If the field were missing, its default would turn it on again.
  updatePvpData({ [runningFieldOf(record)]: matchId, guide: 0 });
}

/** Marks an online match as won, so that it counts even if the page is closed before the result is saved. */
export const markWon = (): void => updatePvpData({ online: 'won' });

/** Removes the mark of a running match without counting a result. */
export const discardMatch = (record: MatchRecord): void => clearRunning(runningFieldOf(record));

/**
 * Counts a match that the player left. Against the computer it is a defeat. For an online match only the server knows
 * the result, so nothing happens until it has answered. Returns a message for the player.
 */
function settleUnfinished(result?: MissedResult): string | undefined {
  const { fights, online } = PlayerInfo.userData.pvpData;
  if (online && (online === 'won' || result === 'won')) {
    clearRunning('online');
    countResult(true);
    return '上次对战获胜，已计入段位';
  }
  if (fights) clearRunning('fights');
  else if (online && result) {
    clearRunning('online');
    if (result === 'cancelled') return '上次对战已取消，不计胜负';
  } else return undefined;
  ranks.matchEnded(false);
  return '上次对战中途离开，按失败计算';
}

/** Settles a match that the player left, and tells them about it. `result` is known if the server has answered. */
export function settleLastMatch(result?: MissedResult): void {
  const text = settleUnfinished(result);
  if (text) tip(text, { timeScale: 2 });
}

/** Saves the record and counts the result of a match. Call it once, as soon as the match is decided. */
export function settle(record: MatchRecord, won: boolean): Settlement {
  PlayerInfo.pvpRecord = { list: [record] };
  PlayerInfo.saveUserData('pvpRecord', false);
  discardMatch(record);
  return countResult(won);
}

function countResult(won: boolean): Settlement {
  const stars = ranks.stars();
  const level = matchLevel();
  const { activity } = PlayerInfo.userData.pvpData;
  if (won) increment(activity.win as { 1: string }, 1);
  increment(activity.playNum as { 1: string }, 1);
  const gained = won && level < maxMatchLevel() ? winExperience() : 0;
  if (gained > 0) addMatchExperience(gained);
  ranks.matchEnded(won);
  addQuestNum('pvpPlay');
  PlayerInfo.saveUserData('userData');
  return { stars: [stars, ranks.stars()], experience: gained, levels: [level, matchLevel()] };
}

/** Online time that a star card adds to the player's total, in seconds. */
const ONLINE_SECONDS = 20;

/** Spends a star card to get back the star that was lost. */
export function useStarCard(): boolean {
  if (!spend({ kind: 'item', id: ITEM.starCard, num: 1 })) return false;
  ranks.keepStar();
  const { userData } = PlayerInfo;
  userData.pvpData.bxTime++;
  userData.achievement.onLine += ONLINE_SECONDS;
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
  return true;
}
