/*
 * Lists what a season's final rank pays, as gains built with the short reward functions. The rows
 * are ordered from best to worst.
 */
import type { Gain } from '../core/gains.ts';
import { cannons, diamonds, item } from './gains.ts';
import { ITEM } from './itemIds.ts';

/**
 * Gives `num` of each of the two cannons, so `bothCannons(4)` makes eight in all.
 */
const bothCannons = (num: number): Gain[] => [cannons(112, num), cannons(212, num)];

export interface SeasonReward {
  /**
   * Not unique: the first three rows all have tier 5, so the tier alone doesn't identify a reward.
   */
  tier: number;
  name: string;
  gains: readonly Gain[];
}

/** Rewards for the rank in which a season ended, highest first. */
export const seasonRewards: readonly SeasonReward[] = [
  { tier: 5, name: '最强王者', gains: [item(ITEM.heart, 99), item(ITEM.points, 500), diamonds(30000)] },
  { tier: 5, name: '王者25星以上', gains: [item(ITEM.heart, 30), item(ITEM.points, 300), diamonds(20000)] },
  { tier: 5, name: '王者', gains: [item(ITEM.heart, 20), item(ITEM.points, 200), diamonds(10000)] },
  { tier: 4, name: '大师', gains: [item(ITEM.heart, 10), item(ITEM.points, 100), diamonds(8888)] },
  { tier: 3, name: '钻石', gains: [item(ITEM.heart, 8), item(ITEM.points, 50), diamonds(7777)] },
  { tier: 2, name: '铂金', gains: [item(ITEM.heart, 7), item(ITEM.cannonTicket, 30), diamonds(6666)] },
  { tier: 1, name: '白银', gains: [diamonds(1000), ...bothCannons(4)] },
  { tier: 0, name: '青铜', gains: [diamonds(500), ...bothCannons(2)] },
];
