import type { GiftPack } from '../contracts/store.ts';
import type { Gain } from '../core/gains.ts';
import { cannons, gold, item } from './gains.ts';
import { ITEM } from './itemIds.ts';

/** Fields of the save with the end of an offer. Undefined before the first offer, 0 once the pack has been bought. */
type PackEnd =
  'losebuyTime' | 'petbuyTime' | 'taloubuyTime' | 'chuizibuyTime' | 'zhanlingbuyTime' | 'zhanbubuyTime' | 'pvpbuyTime';

interface PackRow {
  title: string;
  yuan: number;
  /** Duration of the offer. */
  hours: number;
  ends: PackEnd;
  goods: readonly Gain[];
  /** In builds with test values, every visit to the feature starts the offer. */
  offeredOnVisit?: true;
  /** The pack is only offered once. */
  once?: true;
}

/** Gift packs that features offer for a limited time and for money. */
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
    goods: [item(ITEM.fineBread, 6), item(ITEM.goldenPill, 5), item(ITEM.washPill, 66)],
    offeredOnVisit: true,
  },
  towerPack: {
    title: '塔楼超值礼包',
    yuan: 68,
    hours: 1,
    ends: 'taloubuyTime',
    goods: [item(ITEM.fineSilverDew, 10), item(ITEM.fragment, 600), item(ITEM.goldDew, 10)],
  },
  reforgePack: { title: '重铸超值礼包', yuan: 30, hours: 0.5, ends: 'chuizibuyTime', goods: [item(ITEM.hammer, 100)] },
  passPack: {
    title: '嘟嘟超值礼包',
    yuan: 138,
    hours: 1,
    ends: 'zhanlingbuyTime',
    goods: [item(ITEM.passCard), item(ITEM.monthCard), item(ITEM.superMonthCard)],
    offeredOnVisit: true,
  },
  ticketPack: {
    title: '奖券超值礼包',
    yuan: 98,
    hours: 24,
    ends: 'zhanbubuyTime',
    goods: [item(ITEM.luckyTicket, 100)],
    offeredOnVisit: true,
  },
  matchPack: {
    title: '对战超值礼包',
    yuan: 128,
    hours: 12,
    ends: 'pvpbuyTime',
    once: true,
    goods: [item(ITEM.starCard, 10), item(ITEM.matchFragment, 50), item(ITEM.matchExperience, 200)],
  },
};
