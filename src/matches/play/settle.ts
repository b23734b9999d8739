import { getBagItemById } from '../../core/bag.ts';
import { spend } from '../../core/costs.ts';
import { raise } from '../../core/counters.ts';
import { decodeNum } from '../../core/encoding.ts';
import { addMatchExperience, matchLevel, topMatchLevel } from '../../core/matchLevel.ts';
import { ranks } from '../../core/matchRanks.ts';
import { addQuestNum } from '../../core/quests.ts';
import { PlayerInfo } from '../../singletons.ts';
import type { MatchRecord } from '../core/entry.ts';

const EXPERIENCE = 5;

/** A victory is worth more to whoever has paid for his VIP level. */
function experience(): number {
  const { lv } = PlayerInfo.userData.vip;
  return EXPERIENCE * (lv >= 5 ? 3 : lv >= 2 ? 2 : 1);
}

export interface Settled {
  /** Before and after the match. */
  stars: readonly [before: number, after: number];
  experience: number;
  levelUp: boolean;
}

/** Marks that a match runs: whoever closes the page has left it. */
export function beginMatch(): void {
  // A missing guide would come back with the defaults.
  Object.assign(PlayerInfo.userData.pvpData, { fights: 1, guide: 0 });
  PlayerInfo.saveUserData('userData');
}

/** It ended without a result. */
export function dropMatch(): void {
  delete PlayerInfo.userData.pvpData.fights;
  PlayerInfo.saveUserData('userData');
}

/** A match that was left is lost. */
export function countLeft(): boolean {
  if (!PlayerInfo.userData.pvpData.fights) return false;
  ranks.matchEnded(false);
  dropMatch();
  return true;
}

/** Everything that a match has brought, in one save. Called once, as soon as it is decided. */
export function settle(record: MatchRecord, won: boolean): Settled {
  const before = ranks.stars();
  const { pvpData } = PlayerInfo.userData;
  const { activity } = pvpData;
  delete pvpData.fights;
  if (won) raise(activity.win as { 1: string }, 1);
  raise(activity.playNum as { 1: string }, 1);
  const gained = won && matchLevel() < topMatchLevel() ? experience() : 0;
  const levelUp = gained > 0 && addMatchExperience(gained);
  ranks.matchEnded(won);
  addQuestNum('pvpPlay');
  PlayerInfo.pvpRecord = { list: [record] };
  PlayerInfo.saveUserData('pvpRecord', false);
  PlayerInfo.saveUserData('userData');
  return { stars: [before, ranks.stars()], experience: gained, levelUp };
}

const CARD = 1024;

export const starCards = (): number => decodeNum(getBagItemById('items', CARD)?.num);

/** For a card the star that was lost comes back. */
export function useStarCard(): boolean {
  if (!spend({ kind: 'item', id: CARD, num: 1 })) return false;
  ranks.keepStar();
  const { userData } = PlayerInfo;
  userData.pvpData.bxTime++;
  userData.achievement.onLine += 20;
  PlayerInfo.saveUserData('userData');
  return true;
}
