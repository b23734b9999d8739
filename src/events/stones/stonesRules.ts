import { type Cost, canPay, spend } from '../../core/costs.ts';
import { increment } from '../../core/counters.ts';
import { decodeNum } from '../../core/encoding.ts';
import { lockedReason } from '../../core/features.ts';
import { whileRunning } from '../../core/period.ts';
import type { StonesRecord } from '../../core/records.ts';
import { hasClaimable, type RewardList } from '../../core/rewardList.ts';
import { item } from '../../data/gains.ts';
import { stoneLayers } from '../../data/goods.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Global, PlayerInfo, Store } from '../../singletons.ts';

/** Returns a price in points. */
export const points = (num: number): Cost => ({ kind: 'item', id: ITEM.points, num });

/** Returns the player's record of the stone event while its period is running. */
export const stonesRecord = (): StonesRecord | undefined => whileRunning(PlayerInfo.userData.actZS);

/** Returns the reason why the player can't get stones yet. They are only sold to players who can use them. */
export const stonesLockedReason = (): string | undefined => lockedReason([item(ITEM.exclusiveStone)]);

/* Layers, which the player unlocks one after another for points or money */

/** Returns the number of unlocked layers. */
export const unlockedLayers = (): number => decodeNum(stonesRecord()?.q);

export const layerRewards: RewardList = {
  /** Layers that cost money are left out where nothing can be bought. */
  get size() {
    return stoneLayers.filter(({ yuan }) => !yuan || !Global.cantPay).length;
  },
  title: (index) => `第${index + 1}层`,
  gifts: () => [item(ITEM.exclusiveStone, 5)],
  state(index) {
    if (!stonesRecord()) return 'expired';
    const next = unlockedLayers();
    if (index < next) return 'claimed';
    if (index > next || stonesLockedReason()) return 'unreached';
    const { points: price = 0, yuan } = stoneLayers[index];
    if (yuan) return 'reachable';
    return canPay(points(price)) ? 'claimable' : 'blocked';
  },
  markClaimed(index) {
    spend(points(stoneLayers[index].points!));
    increment(stonesRecord()!, 'q');
  },
  openGoal: () => Store?.order('stones', stoneLayers[unlockedLayers()].yuan!),
  reason: (index) => stonesLockedReason() ?? (index === unlockedLayers() ? '积分不足' : '系统错误，请尝试重启'),
};

export function layerPrice(index: number): string {
  const { points: price, yuan } = stoneLayers[index];
  return yuan ? `${yuan}元` : `${price}积分`;
}

/* Gifts for payments during the event */

const TIERS = [
  { yuan: 30, num: 2 },
  { yuan: 68, num: 4 },
  { yuan: 198, num: 6 },
  { yuan: 328, num: 8 },
  { yuan: 648, num: 10 },
] as const;

const paidYuan = (): number => decodeNum(stonesRecord()?.cz);

export const tierRewards: RewardList = {
  size: TIERS.length,
  title: (index) => `累计充值${TIERS[index].yuan}元`,
  gifts: (index) => [item(ITEM.exclusiveStone, TIERS[index].num)],
  state(index) {
    const event = stonesRecord();
    if (!event) return 'expired';
    if (event.lcGeted.includes(index)) return 'claimed';
    return paidYuan() >= TIERS[index].yuan ? 'claimable' : 'unreached';
  },
  progress: (index) => [paidYuan(), TIERS[index].yuan],
  markClaimed: (index) => void stonesRecord()?.lcGeted.push(index),
};

/* Red dots */

export const hasTierRedDot = (): boolean => !Global.cantPay && hasClaimable(tierRewards);

/** Returns the number of free tarot draws. */
export const freeDraws = (): number => decodeNum(stonesRecord()?.free);

/** Returns whether the event has a free draw or a gift to claim. */
export const hasStonesRedDot = (): boolean => freeDraws() > 0 || hasTierRedDot();
