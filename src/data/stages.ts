/** Shown stages at which a feature opens. */
export const unlockStageList = [
  6, 11, 16, 21, 26, 31, 36, 41, 46, 51, 56, 61, 66, 71, 76, 81, 101, 121, 151, 191, 200, 231, 251, 400, 700, 1100,
  1500, 2000, 2500, 3000, 3500, 4000, 4500, 5000, 5500, 6000, 6500, 7000, 7500, 8000, 8500, 9000, 9500, 10000, 10500,
  11000, 11500, 12000, 12500, 13000, 13500, 14000, 15000,
];

const WITHOUT_STOP = [6, 36, 81];

/** Shown stages at which the waves wait until the player has seen what opened. */
export const pauseStageList = unlockStageList.filter((stage) => !WITHOUT_STOP.includes(stage));

/** Shown stages that open the rune slots, row by row: 0 open from the start, 9999 never opened by a stage. */
export const stoneUnLockNum = [
  [500, 350],
  [650, 200, 150, 300],
  [750, 0, 100, 450],
  [800, 250, 400, 600],
  [801, 9999, 550, 9999],
  [700],
];
