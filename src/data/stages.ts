import { FEATURES } from './features.ts';
import { fieldStages } from './fields.ts';

const announced = Object.values(FEATURES).filter(({ picture }) => picture);
const largerFields = fieldStages.map((best) => best + 1);

/** Stages, as displayed, that unlock a feature or a larger battlefield. */
export const unlockStageList = [...new Set([...announced.map(({ from }) => from), ...largerFields])].sort(
  (a, b) => a - b,
);

/** Stages, as displayed, at which the waves pause until the player has closed the unlock popup. */
export const pauseStageList = unlockStageList.filter(
  (stage) => !announced.some(({ from, wavesContinue }) => wavesContinue && from === stage),
);

/** Stages, as displayed, that open the rune slots, row by row. 0 is open from the start, 9999 never opens. */
export const stoneUnLockNum = [
  [500, 350],
  [650, 200, 150, 300],
  [750, 0, 100, 450],
  [800, 250, 400, 600],
  [801, 9999, 550, 9999],
  [700],
];
