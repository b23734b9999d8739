import { addBagItemById, itemCount, useBagItemById } from '../../core/bag.ts';
import { canPay, spend } from '../../core/costs.ts';
import { getStoreMoneyBaseNum } from '../../core/economy.ts';
import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import { PlayerInfo } from '../../singletons.ts';

export const MAX_GRADE = 15;
/** Number of crystals that merge into one of the next grade. */
export const CRYSTALS_PER_MERGE = 3;

export const heldCrystals = (kind: number, grade: number): number => itemCount(kind, `a${grade}`);

export const hasCrystals = (kind: number): boolean =>
  Array.from({ length: MAX_GRADE + 1 }).some((_, grade) => heldCrystals(kind, grade) > 0);

export const mergePrice = (grade: number): BigNum => NumMath.multi(getStoreMoneyBaseNum(), 10 * (grade + 1));

export const canMerge = (kind: number, grade: number): boolean =>
  grade < MAX_GRADE &&
  heldCrystals(kind, grade) >= CRYSTALS_PER_MERGE &&
  canPay({ kind: 'gold', num: mergePrice(grade) });

/** Returns whether any crystals of this kind can be merged. */
export const canMergeAny = (kind: number): boolean =>
  Array.from({ length: MAX_GRADE }).some((_, grade) => canMerge(kind, grade));

/** Merges `times` times three crystals. */
function convert(kind: number, grade: number, times: number): void {
  useBagItemById('equips', kind, CRYSTALS_PER_MERGE * times, `a${grade}`);
  addBagItemById('equips', kind, times, `a${grade + 1}`);
}

/** Merges three crystals. Returns an error message if that isn't possible, otherwise undefined. */
export function mergeOnce(kind: number, grade: number): string | undefined {
  if (grade >= MAX_GRADE) return '品阶已满';
  if (heldCrystals(kind, grade) < CRYSTALS_PER_MERGE) return '材料不足';
  if (!spend({ kind: 'gold', num: mergePrice(grade) })) return '金币不足';
  convert(kind, grade, 1);
  return undefined;
}

interface MergePlan {
  /** Number of merges by grade. */
  times: readonly number[];
  total: number;
  cost: BigNum;
}

/** Safety limit, in case a damaged save contains an absurd number of crystals. */
const MAX_MERGES = 100_000;

/** Plans all merges that the player has crystals and gold for. Each round merges every grade once, lowest first. */
export function planMerges(kind: number): MergePlan {
  const { money } = PlayerInfo.userData;
  const prices = Array.from({ length: MAX_GRADE }, (_, grade) => mergePrice(grade));
  const stock = Array.from({ length: MAX_GRADE + 1 }, (_, grade) => heldCrystals(kind, grade));
  const times = prices.map(() => 0);
  let total = 0;
  let moneyLeft = money;
  let cost: BigNum = { unit: 0, value: 0 };
  let merged: boolean;
  do {
    merged = false;
    for (const [grade, price] of prices.entries()) {
      if (stock[grade] < CRYSTALS_PER_MERGE || NumMath.numCompare(moneyLeft, price) === 0) continue;
      moneyLeft = NumMath.minuse(moneyLeft, price);
      cost = NumMath.add(cost, price);
      stock[grade] -= CRYSTALS_PER_MERGE;
      stock[grade + 1]++;
      times[grade]++;
      total++;
      merged = true;
    }
  } while (merged && total < MAX_MERGES);
  // Due to rounding, the sum of many prices can slightly exceed the player's gold.
  return { times, total, cost: NumMath.numCompare(money, cost) === 0 ? money : cost };
}

/** Performs all merges of the current plan and returns the plan. */
export function mergeAll(kind: number): MergePlan {
  const plan = planMerges(kind);
  if (plan.total > 0 && spend({ kind: 'gold', num: plan.cost })) {
    for (const [grade, times] of plan.times.entries()) if (times > 0) convert(kind, grade, times);
  }
  return plan;
}
