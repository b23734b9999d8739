import type { CountedAction } from '../../contracts/global.ts';
import { itemCount } from '../../core/bag.ts';
import { daysSince, getNormalTime } from '../../core/clock/days.ts';
import { spend } from '../../core/costs.ts';
import { type Gain, grant } from '../../core/gains.ts';
import { now } from '../../core/now.ts';
import { whileRunning } from '../../core/period.ts';
import { paidToday } from '../../core/purchases.ts';
import type { WishRecord } from '../../core/records.ts';
import { hasClaimable, type RewardList, type RewardState } from '../../core/rewardList.ts';
import { item } from '../../data/gains.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Global, Main, PlayerInfo } from '../../singletons.ts';

/** Returns the player's record of the wish event while its period is running. */
export const wishRecord = (): WishRecord | undefined => whileRunning(PlayerInfo.userData.xy);

/* The wish: a cannon (a god or a demon) in exchange for stones */

/** Price of a cannon in stones. */
export const WISH_PRICE = 666;

const CANNONS: readonly number[] = [131, 132, 133, 134, 135, 136, 231, 232, 233, 234, 235, 236];
const FIRST_CANNONS: readonly number[] = [132, 133, 134, 231, 232, 234];
/** Returns the cannons that the player can choose. All 12 are available from the second period on. */
export const availableCannons = (): readonly number[] => (wishRecord()?.free ? CANNONS : FIRST_CANNONS);

/** Returns the id of the cannon that the player has chosen, if any. */
export function chosenCannon(): number | undefined {
  const pao = wishRecord()?.pao;
  return CANNONS.find((id) => id === pao);
}

export function chooseCannon(id: number): void {
  const record = wishRecord();
  if (!record) return;
  record.pao = id;
  PlayerInfo.saveUserData('userData');
}

/** Online time that an exchange adds to the player's total, in seconds. */
const ONLINE_SECONDS = 120;

/**
 * Exchanges stones for the chosen cannon, after which the player can choose another one. Returns undefined if stones
 * are missing.
 */
export function exchange(): Gain | undefined {
  const id = chosenCannon();
  if (!id || !spend({ kind: 'item', id: ITEM.wishStone, num: WISH_PRICE })) return undefined;
  delete wishRecord()!.pao;
  PlayerInfo.userData.achievement.onLine += ONLINE_SECONDS;
  const gain: Gain = { kind: 'cannon', id, num: 1, star: 5 };
  grant([gain]);
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
  return gain;
}

/* Sign-in rewards for 30 days */

const SIGN_IN_DAYS = 30;
/** Gifts in addition to the stones, from day to day in turn. */
const SECOND_GIFTS = [item(ITEM.hammer, 5), item(ITEM.luckyTicket, 2), item(ITEM.scrollPiece, 20)];

/** Returns the current day of the period, starting at 1, or 0 if the event isn't running. */
export const wishDay = (): number => {
  const record = wishRecord();
  return record ? daysSince(record.start, getNormalTime(now())) + 1 : 0;
};

export const signInRewards: RewardList = {
  size: SIGN_IN_DAYS,
  title: (index) => `第${index + 1}天`,
  gifts: (index) => [
    item(ITEM.wishStone, 20),
    index === SIGN_IN_DAYS - 1 ? item(ITEM.wishStone, 50) : SECOND_GIFTS[index % SECOND_GIFTS.length],
  ],
  state(index): RewardState {
    const record = wishRecord();
    if (!record) return 'expired';
    if (record.signGeted.includes(index)) return 'claimed';
    return index < wishDay() ? 'claimable' : 'unreached';
  },
  markClaimed: (index) => void wishRecord()?.signGeted.push(index),
};

/* Daily quests */

interface Quest {
  id: CountedAction | 'toadyPay';
  name: string;
  need: number;
  /** Number of stones that the player gets. */
  stones: number;
}

const quest = (id: Quest['id'], name: string, need = 1, stones = 2): Quest => ({ id, name, need, stones });

const QUESTS: readonly Quest[] = [
  quest('toadyPay', '充值任意金额', 1, 10),
  quest('pvpPlay', '完成1局PVP对战'),
  quest('sltPlay', '挑战试练塔1次'),
  quest('killNum', '击败300个怪物', 300),
  quest('zhuanpan', '参与转盘抽奖1次'),
  quest('xingyunwu', '参与幸运屋抽奖1次'),
  quest('youli', '宠物安排游历1次'),
  quest('chuizi', '使用20个玄铁锤', 20),
  quest('shenmi', '在神秘商店购物1次'),
  quest('onLine', '在线30分钟', 30),
  quest('lvUpPao', '升级任意炮台50次', 50),
];

function progressOf({ id }: Quest): number {
  if (id === 'toadyPay') return paidToday();
  const count = PlayerInfo.questData[id]?.[0] ?? 0;
  // Online time is counted in seconds, but the goal is in minutes.
  return id === 'onLine' ? Math.floor(count / 60) : count;
}

/** Returns whether the quest needs a payment where nothing can be bought. */
const isImpossible = ({ id }: Quest): boolean => id === 'toadyPay' && Global.cantPay;

export const questRewards: RewardList = {
  size: QUESTS.length,
  title: (index) => QUESTS[index].name,
  gifts: (index) => [item(ITEM.wishStone, QUESTS[index].stones)],
  state(index): RewardState {
    const record = wishRecord();
    if (!record || isImpossible(QUESTS[index])) return 'expired';
    if (record.questGeted[QUESTS[index].id]) return 'claimed';
    return progressOf(QUESTS[index]) >= QUESTS[index].need ? 'claimable' : 'unreached';
  },
  progress: (index) => [progressOf(QUESTS[index]), QUESTS[index].need],
  markClaimed(index) {
    const record = wishRecord();
    if (record) record.questGeted[QUESTS[index].id] = 1;
  },
};

/**
 * Returns the indexes of the possible quests in display order: those closest to their goal first, claimed ones last.
 */
export function questOrder(): number[] {
  const rankOf = (index: number): number =>
    questRewards.state(index) === 'claimed' ? -1 : progressOf(QUESTS[index]) / QUESTS[index].need;
  const possible = [...QUESTS.keys()].filter((index) => !isImpossible(QUESTS[index]));
  return possible.sort((a, b) => rankOf(b) - rankOf(a));
}

/* Red dots */

/** Returns whether the player can choose a cannon, or has enough stones for the chosen one. */
export const hasCannonRedDot = (): boolean => chosenCannon() === undefined || itemCount(ITEM.wishStone) >= WISH_PRICE;

/** Returns whether any page of the event has something to do. */
export const hasWishRedDot = (): boolean =>
  wishRecord() !== undefined && (hasCannonRedDot() || hasClaimable(signInRewards) || hasClaimable(questRewards));
