import { Global, PlayerInfo } from '../singletons.ts';
import { decodeTagNum } from './encoding.ts';
import { isOpen } from './features.ts';
import { packCalls } from './giftPacks.ts';
import { matchLevel } from './matchLevel.ts';
import { ranks } from './matchRanks.ts';
import { now } from './now.ts';

/** A box for each of the first levels: more where experience is sold. */
export const levelBoxes = (): number => (Global.payGame ? 50 : 40);

/** They are taken one after another. */
export const boxesTaken = (): number => decodeTagNum(PlayerInfo.userData.pvpData.lvGetedIndex) + 1;

/** In the first hours of a month the season before is still being counted. */
const COUNTED_AT = 8;

export function isCounting(): boolean {
  const date = new Date(now());
  return !Global.test && date.getDate() === 1 && date.getHours() < COUNTED_AT;
}

export const boxWaits = (): boolean => isOpen('matches') && boxesTaken() < Math.min(levelBoxes(), matchLevel());

export function seasonWaits(): boolean {
  const last = ranks.last();
  return last !== undefined && !last.claimed && !isCounting();
}

/** The way to the matches calls for all that waits there. */
export const matchesCall = (): boolean => boxWaits() || seasonWaits() || packCalls('matchPack');
