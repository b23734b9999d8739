import { spend } from '../../core/costs.ts';
import { decodeNum, encodeNum } from '../../core/encoding.ts';
import { isOpen, shownBestStage } from '../../core/features.ts';
import { grant } from '../../core/gains.ts';
import { CHALLENGES, type ChallengeGift } from '../../data/challenge.ts';
import { Main, PlayerInfo } from '../../singletons.ts';

/* Rules of the Fun Challenge: a series of puzzles, numbered from 1. */

/** Price of the second try of a day, and the increase for each further try, in diamonds. */
const FIRST_PRICE = 20;
const PRICE_STEP = 10;

/** Returns the first unsolved puzzle. When all are solved, returns the number after the last one. */
export const nextPuzzle = (): number => Math.min(decodeNum(PlayerInfo.userData.tiaozhan.stage), CHALLENGES.length) + 1;

/** Label of the entry button: the next puzzle, or empty when all are solved. */
export function nextPuzzleText(): string {
  const next = nextPuzzle();
  return next > CHALLENGES.length ? '' : `${next}关`;
}

/**
 * Whether the player can open a puzzle, and for which price. `passed` puzzles and the `first` try of a day are free,
 * further tries are `paid` in diamonds.
 */
export type PuzzleAccess = 'passed' | 'first' | 'paid' | 'locked';

export function accessTo(puzzle: number): PuzzleAccess {
  const { tiaozhan } = PlayerInfo.userData;
  const next = nextPuzzle();
  const row = CHALLENGES[puzzle - 1];
  if (!row || puzzle > next || shownBestStage() < (row.from ?? 1)) return 'locked';
  if (puzzle < next) return 'passed';
  return tiaozhan.times > 0 ? 'paid' : 'first';
}

export const priceOfTry = (): number => FIRST_PRICE + PRICE_STEP * (PlayerInfo.userData.tiaozhan.times - 1);

/** Returns whether the player has a free try for an unsolved puzzle. */
export const hasChallengeRedDot = (): boolean => isOpen('challenge') && accessTo(nextPuzzle()) === 'first';

/** Pays for a try and counts it. Returns false if the player has too few diamonds. */
export function startTry(puzzle: number): boolean {
  const access = accessTo(puzzle);
  if (access === 'paid' && !spend({ kind: 'diamond', num: priceOfTry() })) return false;
  if (access !== 'passed') {
    PlayerInfo.userData.tiaozhan.times++;
    PlayerInfo.saveUserData('userData');
    Main.netSaveData(true);
  }
  return true;
}

/** Records a victory. Grants and returns the reward if the puzzle was solved for the first time. */
export function recordVictory(puzzle: number): ChallengeGift | undefined {
  if (puzzle !== nextPuzzle()) return undefined;
  const { tiaozhan } = PlayerInfo.userData;
  const { gift } = CHALLENGES[puzzle - 1];
  const [kind, num] = gift;
  tiaozhan.stage = encodeNum(puzzle);
  // The price starts over, but the next puzzle isn't free unless a new day has begun during the fight.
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
