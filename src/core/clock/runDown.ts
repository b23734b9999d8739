import { PlayerInfo } from '../../singletons.ts';

type Countdown = 'helpFullTime' | 'onePaoFreeTime' | 'doubleMoney' | 'addTimeReduceTime' | 'doubleDamageTime';

/** Seconds that the player's record keeps, and that run down to 0. */
export const runDown =
  (field: Countdown) =>
  (seconds: number): void => {
    const { userData } = PlayerInfo;
    const left = userData[field] ?? 0;
    if (left > 0) userData[field] = Math.max(0, left - seconds);
  };
