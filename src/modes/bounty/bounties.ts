import { fromNamed, type Gain } from '../../core/gains.ts';
import { ITEM } from '../../data/itemIds.ts';

/** What the bounty board draws, how long it takes and what it pays. */

/** How often a bounty has 1 to 7 stars, in percent: the help tells these very numbers. */
export const STAR_ODDS = [30, 30, 20, 10, 7.5, 2, 0.5] as const;

/** By stars. */
export const HOURS = [0, 2, 4, 6, 8, 12, 24, 48] as const;

/** Gold counts gold units of the stage; crystals have a grade. */
type Prize = readonly [what: 'gold' | 'diamond' | number, num: number, grade?: number];

const crystals = (grade: number): Prize[] =>
  [ITEM.soulCrystal, ITEM.focusCrystal, ITEM.powerCrystal, ITEM.luckCrystal].map((id) => [id, 1, grade]);

/** The boards hold the place of their prize in this list: it only ever grows at its end. */
export const PRIZES: readonly Prize[] = [
  // No longer drawn, up to the next remark; old boards still pay them.
  ['gold', 20],
  [ITEM.bread, 2],
  [ITEM.points, 1],
  [ITEM.fragment, 20],
  ['gold', 50],
  [ITEM.points, 2],
  [ITEM.scrollPiece, 5],
  [ITEM.fragment, 40],
  [ITEM.fineBread, 2],
  [ITEM.points, 3],
  [ITEM.key, 1],
  [ITEM.fragment, 60],
  ['gold', 100],
  [ITEM.points, 4],
  [ITEM.key, 2],
  ...crystals(1),
  [ITEM.goldenPill, 2],
  [ITEM.points, 5],
  [ITEM.key, 3],
  ...crystals(2),
  [ITEM.heart, 1],
  [ITEM.points, 6],
  [ITEM.key, 4],
  ...crystals(3),
  [ITEM.heart, 2],
  [ITEM.points, 10],
  [ITEM.key, 5],
  ...crystals(4),
  // One star, and on to seven.
  ['gold', 20],
  [ITEM.bread, 2],
  [ITEM.fragment, 20],
  ['diamond', 10],
  [ITEM.washPill, 2],
  ['gold', 50],
  [ITEM.scrollPiece, 5],
  [ITEM.fragment, 40],
  ['diamond', 20],
  [ITEM.washPill, 4],
  [ITEM.fineBread, 2],
  [ITEM.key, 1],
  [ITEM.fragment, 50],
  [ITEM.silverDew, 1],
  ['diamond', 30],
  [ITEM.washPill, 5],
  ['gold', 100],
  [ITEM.points, 1],
  [ITEM.key, 2],
  [ITEM.silverDew, 2],
  [ITEM.gemShard, 1],
  ...crystals(0),
  ['gold', 150],
  [ITEM.points, 2],
  [ITEM.key, 3],
  [ITEM.fineSilverDew, 1],
  [ITEM.gemShard, 2],
  ...crystals(1),
  [ITEM.goldenPill, 2],
  [ITEM.points, 3],
  [ITEM.key, 4],
  [ITEM.fineSilverDew, 2],
  [ITEM.gemShard, 3],
  ...crystals(2),
  [ITEM.heart, 1],
  [ITEM.points, 4],
  [ITEM.key, 5],
  [ITEM.gemShard, 5],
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
  { stars: 5, need: 30, prize: [ITEM.juniorLetter, 10], crystals: 1, tickets: 30 },
  { stars: 6, need: 15, prize: [ITEM.seniorLetter, 5], crystals: 2, tickets: 40 },
  { stars: 7, need: 5, prize: [ITEM.scroll, 1], crystals: 2, tickets: 50 },
];

/** Letters that bring one more bounty, of these stars. */
export const LETTERS = {
  junior: { id: ITEM.juniorLetter, stars: 2 },
  senior: { id: ITEM.seniorLetter, stars: 4 },
} as const;
