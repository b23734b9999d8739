import { raise } from '../../core/counters.ts';
import { decodeNum } from '../../core/encoding.ts';
import { paidToday } from '../../core/purchases.ts';
import { isRecord } from '../../core/shape.ts';
import { ITEM } from '../../data/itemIds.ts';
import { PlayerInfo } from '../../singletons.ts';
import { type Ladder, waits } from '../ladder.ts';

/** What each paid day brings, and below what large payments of one day bring besides. */
const GIFTS = [
  ['money', 10],
  [ITEM.fragment, 100],
  [ITEM.relicCrystal, 20],
  [ITEM.matchFragment, 5],
  [ITEM.hammer, 10],
  ['diamond', 500],
  [ITEM.heart, 1],
  ['money', 20],
  [ITEM.fragment, 200],
  [ITEM.relicCrystal, 50],
  [ITEM.matchFragment, 10],
  [ITEM.hammer, 20],
  ['diamond', 1000],
  ['talou', 1],
  [ITEM.heart, 3],
  [ITEM.fragment, 300],
  [ITEM.relicCrystal, 100],
  [ITEM.points, 100],
  [ITEM.scroll, 2],
  [ITEM.heart, 5],

  [ITEM.heart, 2],
  [ITEM.scroll, 2],
] as const;

export const DAYS = 20;
/** Fills the bar of the day's payments. */
export const MOST = 128;
const LARGE = [
  { yuan: 68, earned: 'geted68' },
  { yuan: MOST, earned: 'geted128' },
] as const;

/** A claim counts as so much time in the game. */
const SECONDS = 20;
/** So many nights lie between the last claim and the next twenty days. */
const REST = 2;

const record = () => PlayerInfo.userData.mrhl!;
const unlocked = (): number => decodeNum(record().n);

/** Nights until the next twenty days begin. */
export const restsFor = (): number => record().d;

function isComplete(): boolean {
  const { geted } = record();
  const days = Array.from({ length: DAYS }, (_, day) => day);
  return days.every((day) => geted.includes(day)) && LARGE.every(({ earned }) => decodeNum(record()[earned]) < 1);
}

/** Twenty days, then the gifts for 68 and 128 yuan. */
export const luxury: Ladder = {
  size: GIFTS.length,
  title: (at) => (at < DAYS ? `第${at + 1}天` : `${LARGE[at - DAYS].yuan}元豪礼`),
  gifts(at) {
    const [giftId, giftCount] = GIFTS[at];
    return [{ giftId, giftCount, giftLevel: -1 }];
  },
  stand(at) {
    if (at < DAYS) return at >= unlocked() ? 'short' : record().geted.includes(at) ? 'taken' : 'take';
    const { yuan, earned } = LARGE[at - DAYS];
    if (decodeNum(record()[earned]) > 0) return 'take';
    return paidToday() >= yuan ? 'taken' : 'short';
  },
  mark(at) {
    if (at < DAYS) record().geted.push(at);
    else raise(record(), LARGE[at - DAYS].earned, -1);
    if (!restsFor() && isComplete()) record().d = REST;
    PlayerInfo.userData.achievement.onLine += SECONDS;
  },
};

export const luxuryCalls = (): boolean => isRecord(PlayerInfo.userData.mrhl) && waits(luxury);
