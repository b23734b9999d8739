import type { Gain } from '../core/gains.ts';
import { cannons, gems, gold, item, towers } from './gains.ts';
import { ITEM } from './itemIds.ts';

interface VipLevel {
  /** Yuan to pay to get here from the previous level. */
  need: number;
  privileges: readonly string[];
  /** One-time gift. */
  gift: readonly Gain[];
}

/**
 * Returns the gift of a low level: gold in tens of units, gems, and the same number of light and shadow cannons.
 */
const lowLevelGift = (tens: number, gem: number, level: number, each: number): Gain[] => [
  gold(10 * tens),
  gems(gem),
  cannons(100 + level, each),
  cannons(200 + level, each),
];

/** Returns the gift of a high level: gold in tens of units, hammers, lottery tickets and towers. */
const highLevelGift = (tens: number, hammers: number, tickets: number, built: number): Gain[] => [
  gold(10 * tens),
  item(ITEM.hammer, hammers),
  item(ITEM.luckyTicket, tickets),
  towers(built),
];

/** VIP levels from 1 on. */
const usual: readonly VipLevel[] = [
  {
    need: 1,
    privileges: ['自动合成', '试练塔每日免费挑战次数+1', '试练塔可开启双倍速度'],
    gift: lowLevelGift(30, 2700, 7, 12),
  },
  { need: 10, privileges: ['自动打造', '对战双倍经验', '试练塔可开启三倍速度'], gift: lowLevelGift(50, 3000, 12, 1) },
  { need: 50, privileges: ['离线打造（最多增加400次）'], gift: lowLevelGift(80, 6000, 12, 1) },
  { need: 200, privileges: ['双倍速度', '三倍boss奖励'], gift: lowLevelGift(120, 20000, 12, 3) },
  {
    need: 500,
    privileges: ['双倍俸禄', '三倍离线金币', '对战三倍经验', '试练塔每日免费挑战次数+2'],
    gift: lowLevelGift(160, 50000, 12, 5),
  },
  {
    need: 1000,
    privileges: ['三倍速度', '炮台十连抽次数上限10次', '幸运屋每日次数上限70次', '魔王挑战每日免费次数+1'],
    gift: lowLevelGift(200, 100000, 12, 8),
  },
  {
    need: 2000,
    privileges: [
      '双倍飞碟奖励',
      '炮台十连抽、洗炮次数上限20次',
      '幸运屋每日次数上限100次',
      '试练塔每日免费挑战次数+3',
      '试练塔可使用跳过功能',
      '魔王挑战每日免费次数+2',
    ],
    gift: lowLevelGift(250, 200000, 12, 12),
  },
  {
    need: 5000,
    privileges: [
      '高亮昵称',
      '双倍碎片回收',
      '炮台十连抽、洗炮次数上限40次',
      '幸运屋每日次数上限150次',
      '魔王挑战每日免费次数+3',
    ],
    gift: lowLevelGift(360, 500000, 12, 12),
  },
  {
    need: 6239,
    privileges: ['幸运屋每日次数上限200次', '试练塔每日免费挑战次数+4', '魔王挑战每日免费次数+4', '更多特权敬请期待'],
    gift: highLevelGift(1000, 160, 600, 1),
  },
  {
    need: 15000,
    privileges: ['排行榜炫彩背景', '魔王挑战每日免费次数+5', '更多特权敬请期待'],
    gift: highLevelGift(1500, 320, 1000, 2),
  },
];

/** VIP levels of some channels, which give the same privileges earlier. The first gifts are the same. */
const early: readonly VipLevel[] = [
  {
    need: 6,
    privileges: ['自动合成', '自动打造', '试练塔每日免费挑战次数+1', '试练塔可开启双倍速度'],
    gift: usual[0].gift,
  },
  { need: 6, privileges: ['离线打造（最多增加400次）', '对战双倍经验', '试练塔可开启三倍速度'], gift: usual[1].gift },
  { need: 56, privileges: ['双倍速度', '三倍boss奖励'], gift: usual[2].gift },
  { need: 120, privileges: ['双倍俸禄', '三倍离线金币'], gift: usual[3].gift },
  {
    need: 160,
    privileges: ['三倍速度', '炮台十连抽上限次数10次', '对战三倍经验', '试练塔每日免费挑战次数+2'],
    gift: usual[4].gift,
  },
  {
    need: 300,
    privileges: [
      '双倍飞碟奖励',
      '炮台十连抽上限次数20次',
      '重铸上限次数20次',
      '幸运屋每日次数上限70次',
      '魔王挑战每日免费次数+1',
    ],
    gift: usual[5].gift,
  },
  {
    need: 632,
    privileges: [
      '高亮昵称',
      '双倍碎片回收',
      '幸运屋每日次数上限100次',
      '试练塔每日免费挑战次数+3',
      '试练塔可使用跳过功能',
      '魔王挑战每日免费次数+2',
    ],
    gift: usual[6].gift,
  },
  {
    need: 720,
    privileges: ['炮台十连抽上限次数40次', '重铸上限次数40次', '幸运屋每日次数上限150次', '魔王挑战每日免费次数+3'],
    gift: usual[7].gift,
  },
  {
    need: 3000,
    privileges: ['幸运屋每日次数上限200次', '试练塔每日免费挑战次数+4', '魔王挑战每日免费次数+4', '更多特权敬请期待'],
    gift: highLevelGift(500, 120, 300, 1),
  },
  {
    need: 5000,
    privileges: ['排行榜炫彩背景', '魔王挑战每日免费次数+5', '更多特权敬请期待'],
    gift: highLevelGift(1000, 200, 666, 2),
  },
];

export const vipLevels = { usual, early };

const pricesOf = (levels: readonly VipLevel[]): number[] => levels.map(({ need }) => need);
/** Yuan to pay for each next VIP level, from level 0 on. */
export const vipPrices = { usual: pricesOf(usual), early: pricesOf(early) };

/** Free tries in the trial tower each day, by VIP level from 0 on. */
export const vipTowerTries = [3, 4, 4, 4, 4, 5, 5, 6, 6, 8, 8];

/** Returns the number of free tries against the demon king each day. */
export const vipDemonTries = (level: number): number => 1 + Math.max(0, level - 5);

/** Daily limits, by VIP level from 0 on. The last value is also used for all higher levels. */
export const vipLimits = {
  usual: {
    tenPaoMaxTimes: [5, 5, 5, 5, 5, 5, 10, 20, 40],
    xiPaoMaxTimes: [8, 8, 8, 8, 8, 8, 8, 20, 40],
    zhanbulimit: [50, 50, 50, 50, 50, 50, 70, 100, 150, 200],
  },
  early: {
    tenPaoMaxTimes: [5, 5, 5, 5, 5, 10, 20, 20, 40],
    xiPaoMaxTimes: [8, 8, 8, 8, 8, 8, 20, 20, 40],
    zhanbulimit: [50, 50, 50, 50, 50, 50, 70, 100, 150, 200],
  },
};

/** VIP levels that unlock features permanently. */
export const vipFeatures = {
  usual: {
    compose: 1,
    add: 2,
    chargesAway: 3,
    doubleSpeed: 4,
    tripleSpeed: 6,
    tripleBossGift: 4,
    doubleSalary: 5,
    tripleGoldAway: 5,
    doubleUfo: 7,
    doubleFragments: 8,
    doubleTrial: 1,
    tripleTrial: 2,
    skipTrial: 7,
    doubleExperience: 2,
    tripleExperience: 5,
    brightName: 8,
    brightRow: 10,
  },
  early: {
    compose: 1,
    add: 1,
    chargesAway: 2,
    doubleSpeed: 3,
    tripleSpeed: 5,
    tripleBossGift: 3,
    doubleSalary: 4,
    tripleGoldAway: 4,
    doubleUfo: 6,
    doubleFragments: 7,
    doubleTrial: 1,
    tripleTrial: 2,
    skipTrial: 7,
    doubleExperience: 2,
    tripleExperience: 5,
    brightName: 7,
    brightRow: 10,
  },
};
export type VipFeature = keyof (typeof vipFeatures)['usual'];
