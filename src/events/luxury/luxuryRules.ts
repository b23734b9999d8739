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
/** Payments of one day that fill the progress bar, in yuan. */
export const FULL_BAR_YUAN = 128;
/** Gifts for large payments in one day. `earned` is the field that counts the unclaimed ones. */
const EXTRA_GIFTS = [
  { yuan: 68, earned: 'geted68' },
  { yuan: FULL_BAR_YUAN, earned: 'geted128' },
] as const;

/** Online time that each claim adds to the player's total, in seconds. */
const ONLINE_SECONDS = 20;
/** Number of midnights between the last claim and the start of the next 20 days. */
const PAUSE_DAYS = 2;

const record = () => PlayerInfo.userData.mrhl!;
const unlockedDays = (): number => decodeNum(record().n);

/** Returns the number of midnights until the next 20 days start, or 0 if they are running. */
export const pauseLeft = (): number => record().d;

/** Returns whether all gifts of the 20 days and all earned extra gifts have been claimed. */
function isComplete(): boolean {
  const { geted } = record();
  const days = Array.from({ length: DAYS }, (_, day) => day);
  return days.every((day) => geted.includes(day)) && EXTRA_GIFTS.every(({ earned }) => decodeNum(record()[earned]) < 1);
}

/** The gifts of the 20 days, followed by the extra gifts for paying 68 and 128 yuan in one day. */
export const luxuryRewards: RewardList = {
  size: GIFTS.length,
  title: (index) => (index < DAYS ? `第${index + 1}天` : `${EXTRA_GIFTS[index - DAYS].yuan}元豪礼`),
  gifts: (index) => [GIFTS[index]],
  state(index) {
    if (index < DAYS) {
      if (record().geted.includes(index)) return 'claimed';
      return index < unlockedDays() ? 'claimable' : 'unreached';
    }
    const { yuan, earned } = EXTRA_GIFTS[index - DAYS];
    if (decodeNum(record()[earned]) > 0) return 'claimable';
    return paidToday() >= yuan ? 'claimed' : 'unreached';
  },
  markClaimed(index) {
    if (index < DAYS) record().geted.push(index);
    else increment(record(), EXTRA_GIFTS[index - DAYS].earned, -1);
    if (!pauseLeft() && isComplete()) record().d = PAUSE_DAYS;
    PlayerInfo.userData.achievement.onLine += ONLINE_SECONDS;
    Main.netSaveData(true);
  },
};

/** Returns whether there is a gift to claim. */
export const hasLuxuryRedDot = (): boolean => isRecord(PlayerInfo.userData.mrhl) && hasClaimable(luxuryRewards);
