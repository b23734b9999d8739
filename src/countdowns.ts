import { reduceCountdowns } from './core/clock/countdowns.ts';
import { ranks } from './core/matchRanks.ts';
import { countTalouBuff } from './growth/towerBuffs.ts';
import { travel } from './pets/travel.ts';

/** Functions that receive the seconds that have passed, including the time while the game was closed. */
export const COUNTDOWNS = [
  reduceCountdowns,
  travel,
  countTalouBuff,
  // A season also ends for players who never open the match window.
  () => ranks.season(),
];
