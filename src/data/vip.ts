/** Yuan that lead from each VIP level to the next, from level 0 on. */
export const vipPrices = {
  usual: [1, 10, 50, 200, 500, 1000, 2000, 5000, 6239, 15000],
  gamexiao7: [6, 6, 56, 120, 160, 300, 632, 720, 3000, 5000],
};

/** What a day allows, by VIP level from 0 on; the last value serves all higher levels. */
export const vipLimits = {
  usual: {
    tenPaoMaxTimes: [5, 5, 5, 5, 5, 5, 10, 20, 40],
    xiPaoMaxTimes: [8, 8, 8, 8, 8, 8, 8, 20, 40],
    zhanbulimit: [50, 50, 50, 50, 50, 50, 70, 100, 150, 200],
  },
  gamexiao7: {
    tenPaoMaxTimes: [5, 5, 5, 5, 5, 10, 20, 20, 40],
    xiPaoMaxTimes: [8, 8, 8, 8, 8, 8, 20, 20, 40],
    zhanbulimit: [50, 50, 50, 50, 50, 50, 70, 100, 150, 200],
  },
};

/** VIP levels from which a feature is the player's own for good. */
export const vipFeatures = {
  usual: { compose: 1, add: 2, doubleSpeed: 4, tripleSpeed: 6, doubleUfo: 7 },
  gamexiao7: { compose: 1, add: 1, doubleSpeed: 3, tripleSpeed: 6, doubleUfo: 7 },
};
export type VipFeature = keyof (typeof vipFeatures)['usual'];
