import type { GiftPack } from '../contracts/store.ts';
import type { Gain } from '../core/gains.ts';
import { cannons, gold, item } from './gains.ts';

/** Where the records keep the end of an offer: none before the first, 0 once the pack has been bought. */
export type PackEnd =
  'losebuyTime' | 'petbuyTime' | 'taloubuyTime' | 'chuizibuyTime' | 'zhanlingbuyTime' | 'zhanbubuyTime' | 'pvpbuyTime';

interface PackRow {
  title: string;
  yuan: number;
  /** How long it is offered. */
  hours: number;
  ends: PackEnd;
  goods: readonly Gain[];
  /** Comes with the first visit to its room. */
  greets?: true;
  /** Never offered again. */
  once?: true;
}

/** What features offer for a while, and for money. */
export const giftPacks: Readonly<Record<GiftPack, PackRow>> = {
  losePack: {
    title: '战力大礼包',
    yuan: 6,
    hours: 24,
    ends: 'losebuyTime',
    goods: [gold(500), cannons(212, 1), { kind: 'cannon', id: 213, num: 1, star: 1 }],
  },
  petPack: {
    title: '宠物超值礼包',
    yuan: 30,
    hours: 1,
    ends: 'petbuyTime',
    goods: [item(1012, 6), item(1009, 5), item(1018, 66)],
    greets: true,
  },
  towerPack: {
    title: '塔楼超值礼包',
    yuan: 68,
    hours: 1,
    ends: 'taloubuyTime',
    goods: [item(1004, 10), item(1010, 600), item(1005, 10)],
  },
  reforgePack: { title: '重铸超值礼包', yuan: 30, hours: 0.5, ends: 'chuizibuyTime', goods: [item(1002, 100)] },
  passPack: {
    title: '嘟嘟超值礼包',
    yuan: 138,
    hours: 1,
    ends: 'zhanlingbuyTime',
    goods: [item(1017), item(1014), item(1022)],
    greets: true,
  },
  ticketPack: {
    title: '奖券超值礼包',
    yuan: 98,
    hours: 24,
    ends: 'zhanbubuyTime',
    goods: [item(1021, 100)],
    greets: true,
  },
  matchPack: {
    title: '对战超值礼包',
    yuan: 128,
    hours: 12,
    ends: 'pvpbuyTime',
    once: true,
    goods: [item(1024, 10), item(1025, 50), item(1029, 200)],
  },
};
