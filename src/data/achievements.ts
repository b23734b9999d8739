/** Counts that are needed for each of the fifteen levels of an achievement. Time online is in seconds. */
export const achievementGoals = {
  ad: [1, 5, 10, 50, 100, 300, 600, 1000, 1500, 2000, 2500, 3000, 3500, 4000, 5000],
  diamond: [100, 500, 1000, 5000, 10000, 30000, 60000, 100000, 150000, 200000, 250000, 300000, 350000, 400000, 500000],
  sign: [1, 2, 3, 4, 5, 7, 14, 21, 28, 35, 42, 49, 56, 63, 70],
  onLine: [
    3600, 7200, 10800, 14400, 21600, 43200, 86400, 129600, 172800, 216000, 259200, 302400, 345600, 388800, 432000,
  ],
  add: [100, 500, 1000, 2000, 4000, 6000, 8000, 10000, 12000, 14000, 16000, 18000, 20000, 25000, 30000],
};

/** Damage bonus for all cannons at each level. It is the same for every achievement. */
export const achievementBonus = [0.01, 0.05, 0.1, 0.25, 0.5, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10];
