import { type Cost, canPay, spend } from '../../core/costs.ts';
import { increment } from '../../core/counters.ts';
import { decodeNum } from '../../core/encoding.ts';
import { lockedReason } from '../../core/features.ts';
import { ifRunning } from '../../core/period.ts';
import type { StonesRecord } from '../../core/records.ts';
import { hasClaimable, type RewardList } from '../../core/rewardList.ts';
import { item } from '../../data/gains.ts';
import { stoneLayers } from '../../data/goods.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Global, PlayerInfo, Store } from '../../singletons.ts';

export const points = (num: number): Cost => ({ kind: 'item', id: ITEM.points, num });

/** Returns the player's record of the stone event while its period is running. */
export const stonesRecord = (): StonesRecord | undefined => ifRunning(PlayerInfo.userData.actZS);

/** Returns why stones can't be bought yet, or undefined if they can: the player must be able to use them. */
export const stonesClosed = (): string | undefined => lockedReason([item(ITEM.exclusiveStone)]);

/* Layers that are unlocked one after another */

/** Returns the number of unlocked layers. */
export const layersOpen = (): number => decodeNum(stonesRecord()?.q);

export const layerLadder: RewardList = {
  /** Layers that cost money are left out where nothing can be bought. */
  get size() {
    return stoneLayers.filter(({ yuan }) => !yuan || !Global.cantPay).length;
  },
  title: (at) => `第${at + 1}层`,
  gifts: () => [item(ITEM.exclusiveStone, 5)],
  state(at) {
    if (!stonesRecord()) return 'over';
    const open = layersOpen();
    if (at !== open) return at < open ? 'taken' : 'short';
    if (stonesClosed()) return 'short';
    const { points: price = 0, yuan } = stoneLayers[at];
    return yuan ? 'go' : canPay(points(price)) ? 'take' : 'ask';
  },
  mark(at) {
    spend(points(stoneLayers[at].points!));
    increment(stonesRecord()!, 'q');
  },
  go: () => Store?.order('stones', stoneLayers[layersOpen()].yuan!),
  why: (at) => stonesClosed() ?? (at === layersOpen() ? '积分不足' : '系统错误，请尝试重启'),
};

export function layerPrice(at: number): string {
  const { points: price, yuan } = stoneLayers[at];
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

const paid = (): number => decodeNum(stonesRecord()?.cz);

export const tierLadder: RewardList = {
  size: TIERS.length,
  title: (at) => `累计充值${TIERS[at].yuan}元`,
  gifts: (at) => [item(ITEM.exclusiveStone, TIERS[at].num)],
  state(at) {
    const event = stonesRecord();
    if (!event) return 'over';
    if (event.lcGeted.includes(at)) return 'taken';
    return paid() >= TIERS[at].yuan ? 'take' : 'short';
  },
  progress: (at) => [paid(), TIERS[at].yuan],
  mark: (at) => void stonesRecord()?.lcGeted.push(at),
};

/* k */

export const tiersCall = (): boolean => !Global.cantPay && hasClaimable(tierLadder);

/** Returns the number of free tarot draws. */
export const freeDraws = (): number => decodeNum(stonesRecord()?.free);

/** Returns whether the event has a free draw or a gift to claim. */
export const hasStonesRedDot = (): boolean => freeDraws() > 0 || tiersCall();
