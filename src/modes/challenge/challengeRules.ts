import { spend } from '../../core/costs.ts';
import { decodeNum, encodeNum } from '../../core/encoding.ts';
import { isOpen, shownStage } from '../../core/features.ts';
import { grant } from '../../core/gains.ts';
import { CHALLENGES, type ChallengeGift } from '../../data/challenge.ts';
import { Main, PlayerInfo } from '../../singletons.ts';

/** Puzzles count from 1. */

const FIRST_PRICE = 20;
const DEARER = 10;

/** The one that waits to be solved; beyond the last one when there is none left. */
export const nextPuzzle = (): number => Math.min(decodeNum(PlayerInfo.userData.tiaozhan.stage), CHALLENGES.length) + 1;

export function nextText(): string {
  const next = nextPuzzle();
  return next > CHALLENGES.length ? '' : `${next}关`;
}

/** What a try costs: nothing once it is solved, nothing for the first one of a day, else diamonds. */
export type Entry = 'passed' | 'first' | 'paid' | 'locked';

export function entryTo(puzzle: number): Entry {
  const { tiaozhan } = PlayerInfo.userData;
  const next = nextPuzzle();
  const row = CHALLENGES[puzzle - 1];
  if (!row || puzzle > next || shownStage() < (row.from ?? 1)) return 'locked';
  if (puzzle < next) return 'passed';
  return tiaozhan.times > 0 ? 'paid' : 'first';
}

export const priceOfTry = (): number => FIRST_PRICE + DEARER * (PlayerInfo.userData.tiaozhan.times - 1);

/** A free try waits. */
export const callsForTry = (): boolean => isOpen('challenge') && entryTo(nextPuzzle()) === 'first';

/** Pays for a try and counts it. False when the diamonds fall short: nothing has changed then. */
export function beginTry(puzzle: number): boolean {
  const entry = entryTo(puzzle);
  if (entry === 'paid' && !spend({ kind: 'diamond', num: priceOfTry() })) return false;
  if (entry !== 'passed') {
    PlayerInfo.userData.tiaozhan.times++;
    PlayerInfo.saveUserData('userData');
    Main.netSaveData(true);
  }
  return true;
}

/** The first solution brings the gift; what has been solved before brings nothing. */
export function solve(puzzle: number): ChallengeGift | undefined {
  if (puzzle !== nextPuzzle()) return undefined;
  const { tiaozhan } = PlayerInfo.userData;
  const { gift } = CHALLENGES[puzzle - 1];
  const [kind, num] = gift;
  tiaozhan.stage = encodeNum(puzzle);
  // The next one isn't free, unless a new day has begun meanwhile.
  tiaozhan.times = Math.min(tiaozhan.times, 1);
  if (typeof kind === 'number') grant([{ kind: 'item', id: kind, num }]);
  else {
    const buff = kind === 'light' ? 'cannon' : 'magic';
    tiaozhan.buff[buff] = encodeNum((Math.round(100 * decodeNum(tiaozhan.buff[buff])) + num) / 100);
    Main.updateTiaozhanBuff(buff);
  }
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
  return gift;
}
