import type { Gain } from '../core/gains.ts';
import { gems, gold, item } from './gains.ts';
import { ITEM } from './itemIds.ts';

/** An article that the store sells for points: all of the goods, one fragment of a choice, or a random star cannon. */
export interface ExchangeOffer {
  /** Key under which today's purchases are counted. */
  name: string;
  title: string;
  /** Price in points. */
  cost: number;
  gives: { goods: readonly Gain[] } | { choice: readonly number[] } | { stars: number };
}

export const exchangeOffers: readonly ExchangeOffer[] = [
  { name: 'pvpSp_skill', title: '对战技能', cost: 15, gives: { choice: [8006, 8008, 8011, 8013, 8027] } },
  { name: 'pvpSp_bd', title: '对战科技', cost: 15, gives: { choice: [9005, 9009, 9010, 9011, 9021] } },
  {
    name: 'cl',
    title: '材料礼包',
    cost: 50,
    gives: {
      goods: [gold(2000), gems(20000), item(ITEM.fineBread, 5)],
    },
  },
  {
    name: 'talou',
    title: '塔楼礼包',
    cost: 100,
    gives: {
      goods: [item(ITEM.fragment, 200), item(ITEM.fineSilverDew, 10), item(ITEM.fineGoldDew, 10)],
    },
  },
  { name: 'pao', title: '炮台礼包', cost: 20, gives: { stars: 5 } },
];
