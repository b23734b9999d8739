import { pvpXZ2 as round } from '../../core/values.ts';

/**
 * Deterministic trigonometry and powers. `Math.sin`, `Math.atan2` and `**` may differ between browsers in the last
 * digits, so this uses only + - * / and square roots. The series are precise to the last digit or two; a match needs
 * two decimals.
 */

/** Degrees per radian and radians per degree. Keep these rounded values: others could change the results of matches. */
const DEGREES = 57.29578;
const RADIANS = 0.017453292;

const HALF_PI = 1.5707963267948966;
const PI = 2 * HALF_PI;

/** Sine series for -45 to 45 degrees, in radians. */
function sineNear(x: number): number {
  const q = x * x;
  return x * (1 - (q / 6) * (1 - (q / 20) * (1 - (q / 42) * (1 - (q / 72) * (1 - (q / 110) * (1 - q / 156))))));
}

function cosineNear(x: number): number {
  const q = x * x;
  return (
    1 - (q / 2) * (1 - (q / 12) * (1 - (q / 30) * (1 - (q / 56) * (1 - (q / 90) * (1 - (q / 132) * (1 - q / 182))))))
  );
}

function sine(x: number): number {
  const quarter = Math.round(x / HALF_PI);
  const rest = x - quarter * HALF_PI;
  switch (quarter & 3) {
    case 0:
      return sineNear(rest);
    case 1:
      return cosineNear(rest);
    case 2:
      return -sineNear(rest);
    default:
      return -cosineNear(rest);
  }
}

/** Returns the arctangent of 0 to 1. Halving the angle twice keeps the series short. */
function arcTangent(x: number): number {
  const half = x / (1 + Math.sqrt(1 + x * x));
  const z = half / (1 + Math.sqrt(1 + half * half));
  const q = z * z;
  let sum = 0;
  for (let n = 23; n > 0; n -= 2) sum = 1 / n - q * sum;
  return 4 * z * sum;
}

function atan2(y: number, x: number): number {
  const [ax, ay] = [Math.abs(x), Math.abs(y)];
  if (ax === 0 && ay === 0) return 0;
  let angle = ay > ax ? HALF_PI - arcTangent(ax / ay) : arcTangent(ay / ax);
  if (x < 0) angle = PI - angle;
  return y < 0 ? -angle : angle;
}

/** Returns the angle of a direction in degrees, counter-clockwise from the right, with two decimals. */
export const angleOf = (dx: number, dy: number): number => round(DEGREES * atan2(dy, dx));
export const cosOf = (degrees: number): number => sine(degrees * RADIANS + HALF_PI);
export const sinOf = (degrees: number): number => sine(degrees * RADIANS);

/** Raises `base` to a non-negative whole number. */
export function power(base: number, exponent: number): number {
  let result = 1;
  for (let i = 0; i < exponent; i++) result *= base;
  return result;
}

export const distance = (ax: number, ay: number, bx: number, by: number): number =>
  round(Math.sqrt((ax - bx) * (ax - bx) + (ay - by) * (ay - by)));

export { round };
