import { Global, PlayerInfo } from '../singletons.ts';
import { decodeTagNum } from './encoding.ts';
import { isOpen } from './features.ts';
import { hasPackRedDot } from './giftPacks.ts';
import { matchLevel } from './matchLevel.ts';
import { ranks } from './matchRanks.ts';
import { now } from './now.ts';

/**
 * Returns the number of levels that come with a reward box. There are more in the pay edition, which sells experience.
 */
export const levelBoxCount = (): number => (Global.payGame ? 50 : 40);

/** Returns the number of boxes that have been claimed. They can only be claimed in order. */
export const claimedBoxCount = (): number => decodeTagNum(PlayerInfo.userData.pvpData.lvGetedIndex) + 1;

/** Hour of the first day of a month from which the last season's reward can be claimed. */
const CLAIMABLE_FROM = 8;

/** Returns whether the last season is still being evaluated. */
export function isSeasonPending(): boolean {
  const date = new Date(now());
  return !Global.test && date.getDate() === 1 && date.getHours() < CLAIMABLE_FROM;
}

export const hasLevelBox = (): boolean =>
  isOpen('matches') && claimedBoxCount() < Math.min(levelBoxCount(), matchLevel());

export function hasSeasonReward(): boolean {
  const last = ranks.last();
  return last !== undefined && !last.claimed && !isSeasonPending();
}

/** Returns whether the button for matches needs a red dot. */
export const hasMatchesRedDot = (): boolean => hasLevelBox() || hasSeasonReward() || hasPackRedDot('matchPack');
