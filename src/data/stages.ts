import { FEATURES } from './features.ts';
import { fieldStages } from './fields.ts';

const announced = Object.values(FEATURES).filter(({ picture }) => picture);
const larger = fieldStages.map((best) => best + 1);

/** Shown stages at which a feature or a larger field opens. */
export const unlockStageList = [...new Set([...announced.map(({ from }) => from), ...larger])].sort((a, b) => a - b);

/** Shown stages at which the waves wait until the player has seen what opened. */
export const pauseStageList = unlockStageList.filter(
  (stage) => !announced.some(({ from, flows }) => flows && from === stage),
);

/** Shown stages that open the rune slots, row by row: 0 open from the start, 9999 never opened by a stage. */
export const stoneUnLockNum = [
  [500, 350],
  [650, 200, 150, 300],
  [750, 0, 100, 450],
  [800, 250, 400, 600],
  [801, 9999, 550, 9999],
  [700],
];
