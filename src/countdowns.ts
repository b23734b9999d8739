import { runDown } from './core/clock/runDown.ts';
import { countTalouBuff } from './growth/towerBuffs.ts';
import { travel } from './pets/travel.ts';

/** What goes on with the time of day, also while the game is closed. */
export const COUNTDOWNS = [
  runDown('helpFullTime'),
  runDown('onePaoFreeTime'),
  runDown('doubleMoney'),
  runDown('addTimeReduceTime'),
  runDown('doubleDamageTime'),
  travel,
  countTalouBuff,
];
