import { ITEM } from './itemIds.ts';

/** A prize of the lucky house. `share` is its probability in percent, which the odds panel displays as well. */
export interface LuckyPrize {
  id: number;
  num: number;
  share: number;
}

/** Tokens that can be exchanged for a god or a demon. */
export const TOKENS: readonly number[] = [ITEM.godToken, ITEM.demonToken];

export const luckyPrizes = {
  chengPao: [
    { id: ITEM.heart, num: 1, share: 7 },
    { id: ITEM.goldDew, num: 1, share: 14 },
    { id: ITEM.silverDew, num: 2, share: 14 },
    { id: ITEM.hammer, num: 2, share: 14.94 },
    { id: ITEM.washPill, num: 2, share: 50 },
    { id: ITEM.godToken, num: 1, share: 0.03 },
    { id: ITEM.demonToken, num: 1, share: 0.03 },
  ],
  choujiangquan: [
    { id: ITEM.heart, num: 1, share: 7 },
    { id: ITEM.goldenPill, num: 1, share: 10 },
    { id: ITEM.fineGoldDew, num: 1, share: 15 },
    { id: ITEM.fineSilverDew, num: 1, share: 15 },
    { id: ITEM.scroll, num: 1, share: 4 },
    { id: ITEM.runeTicket, num: 5, share: 28.92 },
    { id: ITEM.fineBread, num: 1, share: 20 },
    { id: ITEM.godToken, num: 1, share: 0.04 },
    { id: ITEM.demonToken, num: 1, share: 0.04 },
  ],
  shenqi: [
    { id: ITEM.relicCrystal, num: 1, share: 50 },
    { id: ITEM.relicCrystal, num: 2, share: 25 },
    { id: ITEM.relicCrystal, num: 3, share: 15 },
    { id: ITEM.relicCrystal, num: 5, share: 7.5 },
    { id: ITEM.relicCrystal, num: 10, share: 2 },
    { id: ITEM.relicCrystal, num: 20, share: 0.45 },
    { id: ITEM.relicCrystal, num: 100, share: 0.05 },
  ],
} satisfies Record<string, LuckyPrize[]>;

/** Number of draws without a token: at the start (`longFirst` on some channels), and after each token. */
export const TOKEN_LOCK = { first: 100, longFirst: 500, again: 190 } as const;

/** Crystals that one of ten draws is guaranteed to give. */
export const SURE_CRYSTALS = 20;
/** Number of fragments for ten draws: one more than ten. */
export const FRAGMENTS_FOR_TEN = 11;
/** Number of fragments that the player can get for videos each day. */
export const FRAGMENT_VIDEOS = 10;
