import { finiteOrZero } from './encoding.ts';
import type { BigNum } from './records.ts';

/**
 * Big numbers without an upper limit, stored as a value and a unit. Unit 0 is the plain value below a million. Unit k
 * from 1 on means value x 10^(3k+3), with a value from 1 to below 1000. Zero is always {value: 0, unit: 0}.
 */

const UNITS = 6000;
const MILLION = 1e6;

function suffixes(): string[] {
  const letters = 'abcdefghijklmnopqrstuvwxyz'.split('');
  const pairs = letters.flatMap((first) => letters.map((second) => first + second));
  const triples = letters.flatMap((first) => pairs.map((rest) => first + rest));
  return ['', ...letters, ...pairs, ...triples].slice(0, UNITS + 1);
}

const UNIT = suffixes();

type Amount = number | BigNum;

const amountOf = (a: Amount): number => finiteOrZero(typeof a === 'number' ? a : a.value);
const unitOf = (a: Amount): number => (typeof a === 'number' ? 0 : finiteOrZero(a.unit));

/** Normalizes a number in place. */
function normalize(pair: BigNum): BigNum {
  if (!Number.isFinite(pair.value) || !Number.isFinite(pair.unit)) pair.value = 0;
  if (pair.value === 0) {
    // This also replaces -0.
    pair.value = 0;
    pair.unit = 0;
    return pair;
  }
  if (pair.unit === 0) {
    if (pair.value < MILLION) return pair;
    pair.value /= MILLION;
    pair.unit = 1;
  }
  while (pair.value >= 1000) {
    pair.value /= 1000;
    pair.unit++;
  }
  while (pair.value > 0 && pair.value < 1 && pair.unit > 0) {
    pair.unit--;
    pair.value *= pair.unit === 0 ? MILLION : 1000;
  }
  return pair;
}

const bigNum = (value: number, unit: number): BigNum => normalize({ value, unit });

/** Returns the factor that converts a value from `unit` to the unit that is `gap` higher. */
const unitRatio = (unit: number, gap: number): number => (unit > 0 ? 1000 ** -gap : 1e-6 * 1000 ** (1 - gap));

/** Returns a + b or a - b. If the numbers are more than four units apart, the smaller one is ignored. */
function sum(a: Amount, b: Amount, sign: 1 | -1): BigNum {
  const ua = unitOf(a);
  const ub = unitOf(b);
  let value = amountOf(a);
  let other = amountOf(b) * sign;
  if (ua > ub) other = ua - ub > 4 ? 0 : other * unitRatio(ub, ua - ub);
  else if (ub > ua) value = ub - ua > 4 ? 0 : value * unitRatio(ua, ub - ua);
  return bigNum(value + other, Math.max(ua, ub));
}

export const NumMath = {
  UNIT,

  /** Converts to a normalized big number. An argument that is one already is changed in place and returned. */
  turnToNum: (a: Amount): BigNum => (typeof a === 'number' ? bigNum(a, 0) : normalize(a)),

  /** Returns 1 if `a` is greater, 2 if both are equal, and 0 if `a` is smaller. */
  numCompare(a: Amount, b: Amount): 0 | 1 | 2 {
    const difference = unitOf(a) - unitOf(b) || amountOf(a) - amountOf(b);
    return difference > 0 ? 1 : difference === 0 ? 2 : 0;
  },

  /** Rounds to the precision that is displayed. A value that rounds up to 1000 keeps its unit. */
  sheRu(a: Amount): BigNum {
    const value = amountOf(a);
    const unit = unitOf(a);
    if (unit === 0) return { value: Math.floor(value), unit };
    return { value: Math.round((Math.floor(value * 1000) / 1000) * 100) / 100, unit };
  },

  numToString(a: Amount): string {
    const shown = NumMath.sheRu(a);
    return shown.value + (UNIT[shown.unit] ?? '');
  },

  add: (a: Amount, b: Amount): BigNum => sum(a, b, 1),

  /** Subtracts, but not below zero. */
  minuse(a: Amount, b: Amount): BigNum {
    const difference = sum(a, b, -1);
    return difference.value > 0 ? difference : { value: 0, unit: 0 };
  },

  multi: (a: Amount, factor: number): BigNum => bigNum(amountOf(a) * finiteOrZero(factor), unitOf(a)),

  bigNumMulti(a: BigNum, b: BigNum): BigNum {
    const ua = unitOf(a);
    const ub = unitOf(b);
    return bigNum(amountOf(a) * amountOf(b), ua + ub + (ua > 0 && ub > 0 ? 1 : 0));
  },

  /**
   * Returns a / b for progress bars and percentages: 1 if `a` has the higher unit, 0 if its unit is more than two
   * lower.
   */
  divideForPer(a: Amount, b: Amount): number {
    const gap = unitOf(b) - unitOf(a);
    if (gap < 0) return 1;
    if (gap > 2) return 0;
    const divisor = amountOf(b);
    if (divisor === 0) return 0;
    return (amountOf(a) / divisor) * (gap === 0 ? 1 : unitRatio(unitOf(a), gap));
  },

  /** Converts any finite double, including those from 1e21 on that JavaScript writes with an exponent. */
  numberEToNum(a: number): BigNum {
    if (!(a >= 1e21) || !Number.isFinite(a)) return bigNum(a, 0);
    const [mantissa, exponent] = a.toExponential().split('e').map(Number) as [number, number];
    const above = exponent - 6;
    return bigNum(mantissa * 10 ** (above % 3), 1 + (above - (above % 3)) / 3);
  },

  /** Returns base^exponent. It is split into powers of at most `step`, so that each fits into a double. */
  pow(base: number, exponent: number, step = 5000): BigNum {
    const length = step || 5000;
    if (!(exponent > length) || exponent === Number.POSITIVE_INFINITY) return NumMath.numberEToNum(base ** exponent);
    // Exponentiation by squaring: a damaged save can lead to a huge exponent.
    let parts = Math.floor(exponent / length) + 1;
    let square = NumMath.numberEToNum(base ** (exponent / parts));
    let result = bigNum(1, 0);
    for (; parts >= 1; parts = Math.floor(parts / 2)) {
      if (parts % 2 === 1) result = NumMath.bigNumMulti(result, square);
      square = NumMath.bigNumMulti(square, square);
    }
    return result;
  },
};
