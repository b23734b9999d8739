import { isOpen } from '../../core/features.ts';
import type { UserData } from '../../core/records.ts';
import { BOARD_TEXT } from '../../data/mergeGrid.ts';

type Gauge = Pick<UserData, 'bestStage' | 'rainbowExp'>;

/** Adds a point to the gauge until it is full. Called once a second. */
export function addRainbowExp(user: Gauge, full: number): void {
  if (isOpen('rainbow', user) && user.rainbowExp < full) user.rainbowExp += 1;
}

/** Returns the reason why rainbow time can't start, or undefined if it can. */
export function rainbowTip({ bestStage, rainbowExp }: Gauge, full: number): string | undefined {
  if (!isOpen('rainbow', { bestStage })) return BOARD_TEXT.rainbowLocked;
  return rainbowExp < full ? BOARD_TEXT.rainbowNotFull : undefined;
}

/** Remaining and total steps of the current rainbow time, 20 per second. */
export interface RainbowTime {
  left: number;
  total: number;
}

/** Empties the gauge and starts rainbow time. */
export function startRainbow(user: Pick<UserData, 'rainbowExp'>, seconds: number): RainbowTime {
  user.rainbowExp = 0;
  const total = Math.round(20 * seconds);
  return { left: total, total };
}

const BLINKS_FROM = 60;

/**
 * Runs one step. Returns whether the build button flashes, and the brightness of the screen edges, which blink in the
 * last seconds.
 */
export function stepRainbow(time: RainbowTime): { over: boolean; flash: boolean; mask: number | 'blink' } {
  time.left -= 1;
  return {
    over: time.left <= 0,
    flash: time.left % 3 === 0,
    mask: time.left > BLINKS_FROM ? 200 * (1 - time.left / time.total) : 'blink',
  };
}

/** Returns the next half period of the blinking, in seconds. It becomes shorter each time. */
export const nextBlink = (halfPeriod: number): number => Math.max(0.05, 0.85 * halfPeriod);
