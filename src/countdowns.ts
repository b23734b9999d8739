import { runDown } from './core/clock/runDown.ts';
import { ranks } from './core/matchRanks.ts';
import { countTalouBuff } from './growth/towerBuffs.ts';
import { travel } from './pets/travel.ts';

/** What goes on with the time of day, also while the game is closed. */
export const COUNTDOWNS = [
  runDown,
  travel,
  countTalouBuff,
  // A season ends also for those who don't look.
  () => ranks.season(),
];
