import type { Gain } from '../../core/gains.ts';
import { diamonds, gold, graded, item } from '../../data/gains.ts';

/** What the bounty board draws, how long it takes and what it pays. */

/** How often a bounty has 1 to 7 stars, in percent: the help tells these very numbers. */
export const STAR_ODDS = [30, 30, 20, 10, 7.5, 2, 0.5] as const;
export const MOST_STARS = STAR_ODDS.length;

/** By stars. */
export const HOURS = [0, 2, 4, 6, 8, 12, 24, 48] as const;

const crystals = (grade: number): Gain[] => [4101, 4102, 4103, 4104].map((id) => graded(id, 1, grade));

/** The boards hold the place of their prize in this list: it only ever grows at its end. */
export const PRIZES: readonly Gain[] = [
  // No longer drawn, up to the next remark; old boards still pay them.
  gold(20),
  item(1011, 2),
  item(1023),
  item(1010, 20),
  gold(50),
  item(1023, 2),
  item(1035, 5),
  item(1010, 40),
  item(1012, 2),
  item(1023, 3),
  item(1034),
  item(1010, 60),
  gold(100),
  item(1023, 4),
  item(1034, 2),
  ...crystals(1),
  item(1009, 2),
  item(1023, 5),
  item(1034, 3),
  ...crystals(2),
  item(1015),
  item(1023, 6),
  item(1034, 4),
  ...crystals(3),
  item(1015, 2),
  item(1023, 10),
  item(1034, 5),
  ...crystals(4),
  // One star, and on to seven.
  gold(20),
  item(1011, 2),
  item(1010, 20),
  diamonds(10),
  item(1018, 2),
  gold(50),
  item(1035, 5),
  item(1010, 40),
  diamonds(20),
  item(1018, 4),
  item(1012, 2),
  item(1034),
  item(1010, 50),
  item(1003),
  diamonds(30),
  item(1018, 5),
  gold(100),
  item(1023),
  item(1034, 2),
  item(1003, 2),
  item(1033),
  ...crystals(0),
  gold(150),
  item(1023, 2),
  item(1034, 3),
  item(1004),
  item(1033, 2),
  ...crystals(1),
  item(1009, 2),
  item(1023, 3),
  item(1034, 4),
  item(1004, 2),
  item(1033, 3),
  ...crystals(2),
  item(1015),
  item(1023, 4),
  item(1034, 5),
  item(1033, 5),
  ...crystals(3),
];

interface PrizeDraw {
  /** Place of the first prize; the others follow it. */
  from: number;
  /** In percent. */
  odds: readonly number[];
}

const WITH_CRYSTALS = [16.5, 16.5, 16.5, 16.5, 16.5, 4.375, 4.375, 4.375, 4.375];

/** By stars. */
export const PRIZE_DRAWS: Readonly<Record<number, PrizeDraw>> = {
  1: { from: 40, odds: [20, 20, 20, 20, 20] },
  2: { from: 45, odds: [20, 20, 20, 20, 20] },
  3: { from: 50, odds: [16.5, 16.5, 16.5, 16.5, 16.5, 17.5] },
  4: { from: 56, odds: WITH_CRYSTALS },
  5: { from: 65, odds: WITH_CRYSTALS },
  6: { from: 74, odds: WITH_CRYSTALS },
  7: { from: 83, odds: [20, 20, 20, 20, 5, 5, 5, 5] },
};

interface Goal {
  stars: number;
  need: number;
  prize: Gain;
  crystals: number;
  tickets: number;
}

/** What a month of bounties brings. */
export const GOALS: readonly Goal[] = [
  { stars: 4, need: 50, prize: gold(500), crystals: 1, tickets: 20 },
  { stars: 5, need: 30, prize: item(1037, 10), crystals: 1, tickets: 30 },
  { stars: 6, need: 15, prize: item(1038, 5), crystals: 2, tickets: 40 },
  { stars: 7, need: 5, prize: item(1028), crystals: 2, tickets: 50 },
];

/** Letters that bring one more bounty, of these stars. */
export const LETTERS = { junior: { id: 1037, stars: 2 }, senior: { id: 1038, stars: 4 } } as const;
