import { addBagItemById, held, useBagItemById } from '../../core/bag.ts';
import { canPay, spend } from '../../core/costs.ts';
import { getStoreMoneyBaseNum } from '../../core/economy.ts';
import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import { PlayerInfo } from '../../singletons.ts';

export const TOP_GRADE = 15;
/** So many of a grade make one of the next. */
export const PIECES = 3;

export const heldCrystals = (kind: number, grade: number): number => held(kind, `a${grade}`);

export const hasCrystals = (kind: number): boolean =>
  Array.from({ length: TOP_GRADE + 1 }).some((_, grade) => heldCrystals(kind, grade) > 0);

export const mergePrice = (grade: number): BigNum => NumMath.multi(getStoreMoneyBaseNum(), 10 * (grade + 1));

export const canMerge = (kind: number, grade: number): boolean =>
  grade < TOP_GRADE && heldCrystals(kind, grade) >= PIECES && canPay({ kind: 'gold', num: mergePrice(grade) });

export const mergesWait = (kind: number): boolean =>
  Array.from({ length: TOP_GRADE }).some((_, grade) => canMerge(kind, grade));

function turnInto(kind: number, grade: number, times: number): void {
  useBagItemById('equips', kind, PIECES * times, `a${grade}`);
  addBagItemById('equips', kind, times, `a${grade + 1}`);
}

/** Merges three of a grade. Gives the reason when that can't be: nothing has changed then. */
export function mergeOnce(kind: number, grade: number): string | undefined {
  if (grade >= TOP_GRADE) return '品阶已满';
  if (heldCrystals(kind, grade) < PIECES) return '材料不足';
  if (!spend({ kind: 'gold', num: mergePrice(grade) })) return '金币不足';
  turnInto(kind, grade, 1);
  return undefined;
}

export interface MergePlan {
  /** How often each grade merges. */
  times: readonly number[];
  total: number;
  cost: BigNum;
}

/** Nobody has so many; a damaged save may say anything. */
const MOST_MERGES = 100_000;

/** All that stock and gold allow. Each round merges every grade once, from the lowest up. */
export function planMerges(kind: number): MergePlan {
  const { money } = PlayerInfo.userData;
  const prices = Array.from({ length: TOP_GRADE }, (_, grade) => mergePrice(grade));
  const stock = Array.from({ length: TOP_GRADE + 1 }, (_, grade) => heldCrystals(kind, grade));
  const times = prices.map(() => 0);
  let total = 0;
  let left = money;
  let cost: BigNum = { unit: 0, value: 0 };
  for (let before = -1; before < total && total < MOST_MERGES; ) {
    before = total;
    for (const [grade, price] of prices.entries()) {
      if (stock[grade] < PIECES || NumMath.numCompare(left, price) === 0) continue;
      left = NumMath.minuse(left, price);
      cost = NumMath.add(cost, price);
      stock[grade] -= PIECES;
      stock[grade + 1]++;
      times[grade]++;
      total++;
    }
  }
  // The sum of many prices may be a hair above what they leave.
  return { times, total, cost: NumMath.numCompare(money, cost) === 0 ? money : cost };
}

/** Carries out the plan of the moment, and gives it back. */
export function mergeAll(kind: number): MergePlan {
  const plan = planMerges(kind);
  if (plan.total > 0 && spend({ kind: 'gold', num: plan.cost })) {
    for (const [grade, times] of plan.times.entries()) if (times > 0) turnInto(kind, grade, times);
  }
  return plan;
}
