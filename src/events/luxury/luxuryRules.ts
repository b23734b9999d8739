import { increment } from '../../core/counters.ts';
import { decodeNum } from '../../core/encoding.ts';
import type { Gain } from '../../core/gains.ts';
import { paidToday } from '../../core/purchases.ts';
import { hasClaimable, type RewardList } from '../../core/rewardList.ts';
import { isRecord } from '../../core/shape.ts';
import { diamonds, gold, item, towers } from '../../data/gains.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Main, PlayerInfo } from '../../singletons.ts';

/** Gifts of the 20 days, followed by the 2 extra gifts for large payments in one day. */
const GIFTS: readonly Gain[] = [
  gold(100),
  item(ITEM.fragment, 100),
  item(ITEM.relicCrystal, 20),
  item(ITEM.matchFragment, 5),
  item(ITEM.hammer, 10),
  diamonds(500),
  item(ITEM.heart),
  gold(200),
  item(ITEM.fragment, 200),
  item(ITEM.relicCrystal, 50),
  item(ITEM.matchFragment, 10),
  item(ITEM.hammer, 20),
  diamonds(1000),
  towers(1),
  item(ITEM.heart, 3),
  item(ITEM.fragment, 300),
  item(ITEM.relicCrystal, 100),
  item(ITEM.points, 100),
  item(ITEM.scroll, 2),
  item(ITEM.heart, 5),

  item(ITEM.heart, 2),
  item(ITEM.scroll, 2),
];

export const DAYS = 20;
/** Amount paid today that fills the progress bar, in yuan. */
export const MOST = 128;
const LARGE = [
  { yuan: 68, earned: 'geted68' },
  { yuan: MOST, earned: 'geted128' },
] as const;

/** Online time that each claim adds to the player's total, in seconds. */
const SECONDS = 20;
/** Number of midnights from the last claim to the start of the next 20 days. */
const REST = 2;

const record = () => PlayerInfo.userData.mrhl!;
const unlocked = (): number => decodeNum(record().n);

/** Returns the number of midnights until the next 20 days start, or 0 if they are running. */
export const restsFor = (): number => record().d;

function isComplete(): boolean {
  const { geted } = record();
  const days = Array.from({ length: DAYS }, (_, day) => day);
  return days.every((day) => geted.includes(day)) && LARGE.every(({ earned }) => decodeNum(record()[earned]) < 1);
}

/** The gifts of the 20 days, followed by the gifts for paying 68 and 128 yuan in one day. */
export const luxury: RewardList = {
  size: GIFTS.length,
  title: (at) => (at < DAYS ? `第${at + 1}天` : `${LARGE[at - DAYS].yuan}元豪礼`),
  gifts: (at) => [GIFTS[at]],
  state(at) {
    if (at < DAYS) return at >= unlocked() ? 'short' : record().geted.includes(at) ? 'taken' : 'take';
    const { yuan, earned } = LARGE[at - DAYS];
    if (decodeNum(record()[earned]) > 0) return 'take';
    return paidToday() >= yuan ? 'taken' : 'short';
  },
  mark(at) {
    if (at < DAYS) record().geted.push(at);
    else increment(record(), LARGE[at - DAYS].earned, -1);
    if (!restsFor() && isComplete()) record().d = REST;
    PlayerInfo.userData.achievement.onLine += SECONDS;
    Main.netSaveData(true);
  },
};

/** Returns whether there is a gift to claim. */
export const hasLuxuryRedDot = (): boolean => isRecord(PlayerInfo.userData.mrhl) && hasClaimable(luxury);
