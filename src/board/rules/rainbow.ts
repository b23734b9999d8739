import { isOpen } from '../../core/features.ts';
import type { UserData } from '../../core/records.ts';
import { BOARD_TEXT } from '../../data/board.ts';

type Gauge = Pick<UserData, 'bestStage' | 'rainbowExp'>;

/** One point a second, until the gauge is full. */
export function addRainbowExp(user: Gauge, full: number): void {
  if (isOpen('rainbow', user) && user.rainbowExp < full) user.rainbowExp += 1;
}

/** Why rainbow time can't start. */
export function rainbowTip({ bestStage, rainbowExp }: Gauge, full: number): string | undefined {
  if (!isOpen('rainbow', { bestStage })) return BOARD_TEXT.rainbowLocked;
  return rainbowExp < full ? BOARD_TEXT.rainbowNotFull : undefined;
}

/** Steps of the running rainbow time, 20 to a second. */
export interface RainbowTime {
  left: number;
  total: number;
}

/** Empties the gauge. */
export function startRainbow(user: Pick<UserData, 'rainbowExp'>, seconds: number): RainbowTime {
  user.rainbowExp = 0;
  const total = Math.round(20 * seconds);
  return { left: total, total };
}

const BLINKS_FROM = 60;

/** One step: whether the build button flashes, and how dark the screen is until it blinks in the last seconds. */
export function stepRainbow(time: RainbowTime): { over: boolean; flash: boolean; mask: number | 'blink' } {
  time.left -= 1;
  return {
    over: time.left <= 0,
    flash: time.left % 3 === 0,
    mask: time.left > BLINKS_FROM ? 200 * (1 - time.left / time.total) : 'blink',
  };
}

/** The blinking starts with half periods of 0.25 s and grows faster. */
export const nextBlink = (halfPeriod: number): number => Math.max(0.05, 0.85 * halfPeriod);
