import { ITEM } from './itemIds.ts';

/** The four equipment crystals by item id, with their bonus at each grade. */
export const crystals: Readonly<Record<number, { type: string; desc: string; values: readonly number[] }>> = {
  [ITEM.soulCrystal]: {
    type: '灵魂',
    desc: '额外伤害+',
    values: [0.01, 0.02, 0.03, 0.05, 0.07, 0.1, 0.15, 0.23, 0.34, 0.51, 0.77, 1.15, 1.73, 2.59, 3.89, 5.84, 8.76],
  },
  [ITEM.focusCrystal]: {
    type: '专注',
    desc: '暴击伤害+',
    values: [0.5, 0.6, 0.72, 0.86, 1.04, 1.24, 1.49, 1.79, 2.15, 2.56, 3.1, 3.72, 4.46, 5.35, 6.42, 7.7, 9.24],
  },
  [ITEM.powerCrystal]: {
    type: '力量',
    desc: '无视躲避+',
    values: [0.04, 0.05, 0.06, 0.07, 0.08, 0.1, 0.12, 0.14, 0.17, 0.21, 0.25, 0.3, 0.36, 0.43, 0.51, 0.62, 0.74],
  },
  [ITEM.luckCrystal]: {
    type: '幸运',
    desc: '无视免疫+',
    values: [0.03, 0.04, 0.04, 0.05, 0.06, 0.07, 0.09, 0.11, 0.13, 0.15, 0.19, 0.22, 0.27, 0.32, 0.39, 0.46, 0.55],
  },
};
