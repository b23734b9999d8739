/** Something that the lucky house may give, and how often in percent: its panel prints these very numbers. */
export interface LuckyPrize {
  id: number;
  num: number;
  share: number;
}

/** The deep sea's heart: ninety-nine of them make a god or a demon. */
export const HEART = 1015;
/** They call a god and a demon. */
export const TOKENS: readonly number[] = [1019, 1020];

const CRYSTAL = 1032;

export const luckyPrizes = {
  chengPao: [
    { id: HEART, num: 1, share: 7 },
    { id: 1005, num: 1, share: 14 },
    { id: 1003, num: 2, share: 14 },
    { id: 1002, num: 2, share: 14.94 },
    { id: 1018, num: 2, share: 50 },
    { id: 1019, num: 1, share: 0.03 },
    { id: 1020, num: 1, share: 0.03 },
  ],
  choujiangquan: [
    { id: HEART, num: 1, share: 7 },
    { id: 1009, num: 1, share: 10 },
    { id: 1006, num: 1, share: 15 },
    { id: 1004, num: 1, share: 15 },
    { id: 1028, num: 1, share: 4 },
    { id: 1007, num: 5, share: 28.92 },
    { id: 1012, num: 1, share: 20 },
    { id: 1019, num: 1, share: 0.04 },
    { id: 1020, num: 1, share: 0.04 },
  ],
  shenqi: [
    { id: CRYSTAL, num: 1, share: 50 },
    { id: CRYSTAL, num: 2, share: 25 },
    { id: CRYSTAL, num: 3, share: 15 },
    { id: CRYSTAL, num: 5, share: 7.5 },
    { id: CRYSTAL, num: 10, share: 2 },
    { id: CRYSTAL, num: 20, share: 0.45 },
    { id: CRYSTAL, num: 100, share: 0.05 },
  ],
} satisfies Record<string, LuckyPrize[]>;

/** So many draws give no token at the beginning, and again after each one. */
export const TOKEN_LOCK = { first: 100, again: 190 } as const;

/** Among ten draws of crystals, one always gives so many. */
export const SURE_CRYSTALS = 20;
/** Ten fragments bring one more. */
export const FRAGMENTS_FOR_TEN = 11;
/** Fragments for videos, a day. */
export const FRAGMENT_VIDEOS = 10;
