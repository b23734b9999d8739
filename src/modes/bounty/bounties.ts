import { fromNamed, type Gain } from '../../core/gains.ts';

/** What the bounty board draws, how long it takes and what it pays. */

/** How often a bounty has 1 to 7 stars, in percent: the help tells these very numbers. */
export const STAR_ODDS = [30, 30, 20, 10, 7.5, 2, 0.5] as const;

/** By stars. */
export const HOURS = [0, 2, 4, 6, 8, 12, 24, 48] as const;

/** Gold counts gold units of the stage; crystals have a grade. */
type Prize = readonly [what: 'gold' | 'diamond' | number, num: number, grade?: number];

const crystals = (grade: number): Prize[] => [4101, 4102, 4103, 4104].map((id) => [id, 1, grade]);

/** The boards hold the place of their prize in this list: it only ever grows at its end. */
export const PRIZES: readonly Prize[] = [
  // No longer drawn, up to the next remark; old boards still pay them.
  ['gold', 20],
  [1011, 2],
  [1023, 1],
  [1010, 20],
  ['gold', 50],
  [1023, 2],
  [1035, 5],
  [1010, 40],
  [1012, 2],
  [1023, 3],
  [1034, 1],
  [1010, 60],
  ['gold', 100],
  [1023, 4],
  [1034, 2],
  ...crystals(1),
  [1009, 2],
  [1023, 5],
  [1034, 3],
  ...crystals(2),
  [1015, 1],
  [1023, 6],
  [1034, 4],
  ...crystals(3),
  [1015, 2],
  [1023, 10],
  [1034, 5],
  ...crystals(4),
  // One star, and on to seven.
  ['gold', 20],
  [1011, 2],
  [1010, 20],
  ['diamond', 10],
  [1018, 2],
  ['gold', 50],
  [1035, 5],
  [1010, 40],
  ['diamond', 20],
  [1018, 4],
  [1012, 2],
  [1034, 1],
  [1010, 50],
  [1003, 1],
  ['diamond', 30],
  [1018, 5],
  ['gold', 100],
  [1023, 1],
  [1034, 2],
  [1003, 2],
  [1033, 1],
  ...crystals(0),
  ['gold', 150],
  [1023, 2],
  [1034, 3],
  [1004, 1],
  [1033, 2],
  ...crystals(1),
  [1009, 2],
  [1023, 3],
  [1034, 4],
  [1004, 2],
  [1033, 3],
  ...crystals(2),
  [1015, 1],
  [1023, 4],
  [1034, 5],
  [1033, 5],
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

export function gainOf([what, num, grade]: Prize): Gain {
  if (what === 'gold') return fromNamed({ name: 'money', gift: num });
  if (what === 'diamond') return { kind: 'diamond', num };
  return { kind: 'item', id: what, num, ...(grade !== undefined && { lv: `a${grade}` }) };
}

interface Goal {
  stars: number;
  need: number;
  prize: Prize;
  crystals: number;
  tickets: number;
}

/** What a month of bounties brings. */
export const GOALS: readonly Goal[] = [
  { stars: 4, need: 50, prize: ['gold', 500], crystals: 1, tickets: 20 },
  { stars: 5, need: 30, prize: [1037, 10], crystals: 1, tickets: 30 },
  { stars: 6, need: 15, prize: [1038, 5], crystals: 2, tickets: 40 },
  { stars: 7, need: 5, prize: [1028, 1], crystals: 2, tickets: 50 },
];

/** Letters that bring one more bounty, of these stars. */
export const LETTERS = { junior: { id: 1037, stars: 2 }, senior: { id: 1038, stars: 4 } } as const;
