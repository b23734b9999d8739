import { newSeason } from '../src/core/defaults.ts';
import { encodeNum } from '../src/core/encoding.ts';
import { now } from '../src/core/now.ts';
import { diamonds, gold, item } from '../src/data/gains.ts';
import { ITEM } from '../src/data/itemIds.ts';
import type { Samples } from './sample.ts';

const nothing = (): void => {};

const season = {
  ...newSeason(now()),
  lv: encodeNum(36),
  exp: encodeNum(1250),
  geted: Array.from({ length: 33 }, (_, at) => at),
};
const advanced = { ...season, jinJie: 1, h_geted: season.geted };

/** The current time, in seconds. */
const PRESENT = Math.floor(now() / 1000);
const BOARD = {
  endTime: PRESENT + 1_200_000,
  quest: [
    '5_68_0_k3x',
    '3_54_0_a1b',
    `4_57_${PRESENT + 7000}_i5j`,
    '7_90_0_e3f',
    '2_46_0_c2d',
    '6_76_0_l6m',
    '1_43_0_g4h',
  ],
};
const bounties = { questData: { xsData: { ...BOARD, yuedu: ['a9', 'b9', 'a40', 'a1'] } } as never };
const trials = {
  userData: {
    slt: { stage: encodeNum(47), freeTime: encodeNum(2), adNum: 0 },
    mow: { stage: encodeNum(12), freeTime: encodeNum(1) },
  },
};
/** The player's cannon in a lost fight against the demon king. */
const lineUp = { boxData: { mwBoxs: [{ type: 1, lv: 18, x: 1, y: 1, d: { i: 1 } }] as never } };
const LOST = { won: false, hp: { value: 3.2, unit: 4 }, damage: { value: 5.6, unit: 4 } } as const;

const TRIAL_WON = { stage: 47, result: { won: true }, gains: [diamonds(60), item(ITEM.scroll, 2)] } as const;
const HURT = { hp: { value: 3.1, unit: 2 }, damage: { value: 1.4, unit: 2 } };
const TRIAL_LOST = { stage: 12, result: { won: false, ...HURT }, gains: [] } as const;

export const modes: Samples = {
  'trials-page': { page: 'trials' },
  'trial-tower': { save: trials, open: ['sltWindow', 'slt'] },
  'trial-rules': { open: ['sltHelp', 'slt'] },
  'trial-won': { open: ['sltEnd', 'slt', TRIAL_WON, nothing] },
  'trial-lost': { open: ['sltEnd', 'mowang', TRIAL_LOST, nothing] },
  'trial-demon': { save: trials, open: ['sltWindow', 'mowang'] },
  'bounty-board': { save: bounties, open: ['xuanshang'] },
  'bounty-month': { save: bounties, open: ['xuanshang'], taps: ['xuanshang/tab1'] },
  'bounty-help': { open: ['bountyHelp'] },
  'bounty-add': { save: bounties, open: ['bountyAdd'] },
  'fun-challenge': { save: { userData: { tiaozhan: { stage: encodeNum(13) } } }, open: ['tiaozhanWindow'] },
  'fun-challenge-rules': { open: ['tiaozhanHelp'] },
  'fight-won': { open: ['tiaozhanResult', ['light', 2]] },
  'fight-lost': { save: lineUp, open: ['sltEnd', 'mowang', { stage: 12, result: LOST, gains: [] }, nothing] },
  'fun-challenge-lost': { open: ['tiaozhanResult'] },
  'lucky-house': { open: ['zhanbu', 'chengPao'] },
  'lucky-house-tickets': { open: ['zhanbu', 'choujiangquan'] },
  'lucky-house-ancient': { open: ['zhanbu', 'shenqi'] },
  'lucky-house-fragments': { open: ['zhanbu', 'pvp'] },
  'lucky-house-odds': { open: ['zhanbuOdds', 'chengPao'] },
  'lucky-house-gods': { open: ['zhanbuGods'] },
  'battle-pass': { save: { userData: { zhanling: advanced } }, open: ['zhanling'] },
  'battle-pass-locked': { save: { userData: { zhanling: season } }, open: ['zhanling'] },
  'battle-pass-quests': { save: { userData: { zhanling: season } }, open: ['zhanling'], taps: ['zhanlingWindow/tab1'] },
  'battle-pass-exchange': {
    save: { userData: { zhanling: season } },
    open: ['zhanling'],
    taps: ['zhanlingWindow/tab2'],
  },
  'battle-pass-rules': { open: ['passHelp'] },
  'battle-pass-rewards': { open: ['claimedPassRewards', [item(ITEM.hammer, 2), item(ITEM.scroll, 4)]] },
  'battle-pass-purchase': { open: ['passExchange', ITEM.hammer, nothing] },
  'battle-pass-buy-level': { open: ['buyPassLevel', nothing] },
  'battle-pass-claimed': { open: ['getGiftItem', [gold(30), diamonds(100), item(ITEM.hammer, 2)], {}] },
};
