import type { Gain } from '../../core/gains.ts';
import { diamonds, gold, graded, item } from '../../data/gains.ts';
import { CRYSTALS, ITEM } from '../../data/itemIds.ts';

/* Odds, durations and rewards of bounties. */

/** Chances of bounties with 1 to 7 stars, in percent. The help text shows these numbers. */
export const STAR_ODDS = [30, 30, 20, 10, 7.5, 2, 0.5] as const;

/** Duration in hours, by stars. */
export const HOURS = [0, 2, 4, 6, 8, 12, 24, 48] as const;

/** One crystal of each kind. */
const crystals = (grade: number): Gain[] => CRYSTALS.map((id) => graded(id, 1, grade));

/** All rewards. Saves store the index of a reward, so only append to this list. */
export const PRIZES: readonly Gain[] = [
  // These rewards are no longer drawn, but bounties in old saves can still have them.
  gold(20),
  item(ITEM.bread, 2),
  item(ITEM.points),
  item(ITEM.fragment, 20),
  gold(50),
  item(ITEM.points, 2),
  item(ITEM.scrollPiece, 5),
  item(ITEM.fragment, 40),
  item(ITEM.fineBread, 2),
  item(ITEM.points, 3),
  item(ITEM.key),
  item(ITEM.fragment, 60),
  gold(100),
  item(ITEM.points, 4),
  item(ITEM.key, 2),
  ...crystals(1),
  item(ITEM.goldenPill, 2),
  item(ITEM.points, 5),
  item(ITEM.key, 3),
  ...crystals(2),
  item(ITEM.heart),
  item(ITEM.points, 6),
  item(ITEM.key, 4),
  ...crystals(3),
  item(ITEM.heart, 2),
  item(ITEM.points, 10),
  item(ITEM.key, 5),
  ...crystals(4),
  // Current rewards, from one star to seven stars; see `PRIZE_DRAWS`.
  gold(20),
  item(ITEM.bread, 2),
  item(ITEM.fragment, 20),
  diamonds(10),
  item(ITEM.washPill, 2),
  gold(50),
  item(ITEM.scrollPiece, 5),
  item(ITEM.fragment, 40),
  diamonds(20),
  item(ITEM.washPill, 4),
  item(ITEM.fineBread, 2),
  item(ITEM.key),
  item(ITEM.fragment, 50),
  item(ITEM.silverDew),
  diamonds(30),
  item(ITEM.washPill, 5),
  gold(100),
  item(ITEM.points),
  item(ITEM.key, 2),
  item(ITEM.silverDew, 2),
  item(ITEM.gemShard),
  ...crystals(0),
  gold(150),
  item(ITEM.points, 2),
  item(ITEM.key, 3),
  item(ITEM.fineSilverDew),
  item(ITEM.gemShard, 2),
  ...crystals(1),
  item(ITEM.goldenPill, 2),
  item(ITEM.points, 3),
  item(ITEM.key, 4),
  item(ITEM.fineSilverDew, 2),
  item(ITEM.gemShard, 3),
  ...crystals(2),
  item(ITEM.heart),
  item(ITEM.points, 4),
  item(ITEM.key, 5),
  item(ITEM.gemShard, 5),
  ...crystals(3),
];

interface PrizeDraw {
  /** Index of the first reward in `PRIZES`. */
  from: number;
  /** Chances of this reward and the following ones, in percent. */
  odds: readonly number[];
}

const WITH_CRYSTALS = [16.5, 16.5, 16.5, 16.5, 16.5, 4.375, 4.375, 4.375, 4.375];

/** Possible rewards by stars. */
export const PRIZE_DRAWS: Readonly<Record<number, PrizeDraw>> = {
  1: { from: 40, odds: [20, 20, 20, 20, 20] },
  2: { from: 45, odds: [20, 20, 20, 20, 20] },
  3: { from: 50, odds: [16.5, 16.5, 16.5, 16.5, 16.5, 17.5] },
  4: { from: 56, odds: WITH_CRYSTALS },
  5: { from: 65, odds: WITH_CRYSTALS },
  6: { from: 74, odds: WITH_CRYSTALS },
  7: { from: 83, odds: [20, 20, 20, 20, 5, 5, 5, 5] },
};

/** Reward for completing `need` bounties with this number of stars. */
interface Goal {
  stars: number;
  need: number;
  prize: Gain;
  crystals: number;
  tickets: number;
}

/** Monthly goals. */
export const GOALS: readonly Goal[] = [
  { stars: 4, need: 50, prize: gold(500), crystals: 1, tickets: 20 },
  { stars: 5, need: 30, prize: item(ITEM.juniorLetter, 10), crystals: 1, tickets: 30 },
  { stars: 6, need: 15, prize: item(ITEM.seniorLetter, 5), crystals: 2, tickets: 40 },
  { stars: 7, need: 5, prize: item(ITEM.scroll), crystals: 2, tickets: 50 },
];

/** Letters add one bounty with this number of stars. */
export const LETTERS = {
  junior: { id: ITEM.juniorLetter, stars: 2 },
  senior: { id: ITEM.seniorLetter, stars: 4 },
} as const;
