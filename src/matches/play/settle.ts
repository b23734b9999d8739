import { spend } from '../../core/costs.ts';
import { raise } from '../../core/counters.ts';
import { addMatchExperience, matchLevel, topMatchLevel } from '../../core/matchLevel.ts';
import { ranks } from '../../core/matchRanks.ts';
import { addQuestNum } from '../../core/quests.ts';
import type { PvpRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { vipOpens } from '../../core/vip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import type { MatchRecord } from '../core/entry.ts';
import type { Unseen } from '../net/askServer.ts';
import type { MatchMark } from '../net/protocol.ts';

const EXPERIENCE = 5;

/** A victory is worth more to whoever has paid for his VIP level. */
const experience = (): number => EXPERIENCE * (vipOpens('tripleExperience') ? 3 : vipOpens('doubleExperience') ? 2 : 1);

export interface Settled {
  /** Before and after the match. */
  stars: readonly [before: number, after: number];
  experience: number;
  levels: readonly [before: number, after: number];
}

/** The mark of a match that runs: what can tell how it has ended if it is left. */
const markOf = ({ isDanji }: MatchRecord) => (isDanji ? 'fights' : 'online');

function mark(changes: Partial<PvpRecord>): void {
  Object.assign(PlayerInfo.userData.pvpData, changes);
  PlayerInfo.saveUserData('userData');
}

function unmark(kind: ReturnType<typeof markOf>): void {
  const { userData } = PlayerInfo;
  delete userData.pvpData[kind];
  if (kind === 'fights') delete userData.pvpDJGame;
  PlayerInfo.saveUserData('userData');
}

/** From now on whoever closes the page has left a match. `known`: by what its server knows it. */
export function beginMatch(record: MatchRecord, known: MatchMark = 1): void {
  if (record.isDanji) PlayerInfo.userData.pvpDJGame = true;
  // A missing guide would come back with the defaults.
  mark({ [markOf(record)]: known, guide: 0 });
}

/** Whoever closes the page now, has won all the same. */
export const winMatch = (): void => mark({ online: 'won' });

/** It ended without a result. */
export const dropMatch = (record: MatchRecord): void => unmark(markOf(record));

/**
 * A match that was left is lost. Of one on a server only that can tell whether it was, and it has to wait until then. Gives
 * back what the player should hear.
 */
function countLeft(end?: Unseen): string | undefined {
  const { fights, online } = PlayerInfo.userData.pvpData;
  if (online && (online === 'won' || end === 'won')) {
    unmark('online');
    count(true);
    return '上次对战获胜，已计入段位';
  }
  if (fights) unmark('fights');
  else if (online && end) {
    unmark('online');
    if (end === 'off') return '上次对战已取消，不计胜负';
  } else return undefined;
  ranks.matchEnded(false);
  return '上次对战中途离开，按失败计算';
}

export function tellLeft(end?: Unseen): void {
  const text = countLeft(end);
  if (text) tip(text, 2);
}

/** Everything that a match has brought, in one save. Called once, as soon as it is decided. */
export function settle(record: MatchRecord, won: boolean): Settled {
  PlayerInfo.pvpRecord = { list: [record] };
  PlayerInfo.saveUserData('pvpRecord', false);
  dropMatch(record);
  return count(won);
}

function count(won: boolean): Settled {
  const stars = ranks.stars();
  const level = matchLevel();
  const { activity } = PlayerInfo.userData.pvpData;
  if (won) raise(activity.win as { 1: string }, 1);
  raise(activity.playNum as { 1: string }, 1);
  const gained = won && level < topMatchLevel() ? experience() : 0;
  if (gained > 0) addMatchExperience(gained);
  ranks.matchEnded(won);
  addQuestNum('pvpPlay');
  PlayerInfo.saveUserData('userData');
  return { stars: [stars, ranks.stars()], experience: gained, levels: [level, matchLevel()] };
}

/** For a card the star that was lost comes back. */
export function useStarCard(): boolean {
  if (!spend({ kind: 'item', id: ITEM.starCard, num: 1 })) return false;
  ranks.keepStar();
  const { userData } = PlayerInfo;
  userData.pvpData.bxTime++;
  userData.achievement.onLine += 20;
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
  return true;
}
