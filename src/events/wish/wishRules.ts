import type { CountedAction } from '../../contracts/global.ts';
import { held } from '../../core/bag.ts';
import { daysSince, getNormalTime } from '../../core/clock/days.ts';
import { spend } from '../../core/costs.ts';
import { type Gain, grant } from '../../core/gains.ts';
import { now } from '../../core/now.ts';
import { ifRunning } from '../../core/period.ts';
import { paidToday } from '../../core/purchases.ts';
import type { WishRecord } from '../../core/records.ts';
import { hasClaimable, type RewardList, type RewardState } from '../../core/rewardList.ts';
import { item } from '../../data/gains.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Global, Main, PlayerInfo } from '../../singletons.ts';

/** Returns the player's record of the wish event while its period is running. */
export const wishRecord = (): WishRecord | undefined => ifRunning(PlayerInfo.userData.xy);

/* The wish: a god or demon cannon in exchange for stones */

export const WISH_PRICE = 666;

const TARGETS: readonly number[] = [131, 132, 133, 134, 135, 136, 231, 232, 233, 234, 235, 236];
const FIRST_TARGETS: readonly number[] = [132, 133, 134, 231, 232, 234];
/** Returns the cannons that the player can choose. All 12 are available from the second period on. */
export const wishTargets = (): readonly number[] => (wishRecord()?.free ? TARGETS : FIRST_TARGETS);

/** Returns the id of the cannon that the player has chosen, if any. */
export function target(): number | undefined {
  const pao = wishRecord()?.pao;
  return TARGETS.find((id) => id === pao);
}

export function wishFor(id: number): void {
  const record = wishRecord();
  if (!record) return;
  record.pao = id;
  PlayerInfo.saveUserData('userData');
}

/** Online time that an exchange adds to the player's total, in seconds. */
const SPENT = 120;

/**
 * Exchanges stones for the chosen cannon, after which the player can choose another one. Returns undefined if stones
 * are missing.
 */
export function exchange(): Gain | undefined {
  const id = target();
  if (!id || !spend({ kind: 'item', id: ITEM.wishStone, num: WISH_PRICE })) return undefined;
  delete wishRecord()!.pao;
  PlayerInfo.userData.achievement.onLine += SPENT;
  const gain: Gain = { kind: 'cannon', id, num: 1, star: 5 };
  grant([gain]);
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
  return gain;
}

/* Daily sign-in for 30 days */

const DAYS = 30;
const SECOND = [item(ITEM.hammer, 5), item(ITEM.luckyTicket, 2), item(ITEM.scrollPiece, 20)];

/** Returns the current day of the period, starting at 1, or 0 if the event isn't running. */
export const wishDay = (): number => {
  const record = wishRecord();
  return record ? daysSince(record.start, getNormalTime(now())) + 1 : 0;
};

export const signLadder: RewardList = {
  size: DAYS,
  title: (at) => `第${at + 1}天`,
  gifts: (at) => [item(ITEM.wishStone, 20), at === DAYS - 1 ? item(ITEM.wishStone, 50) : SECOND[at % SECOND.length]],
  state(at): RewardState {
    const record = wishRecord();
    if (!record) return 'over';
    if (record.signGeted.includes(at)) return 'taken';
    return at < wishDay() ? 'take' : 'short';
  },
  mark: (at) => void wishRecord()?.signGeted.push(at),
};

/* Daily quests */

interface Quest {
  id: CountedAction | 'toadyPay';
  name: string;
  need: number;
  stones: number;
}

const quest = (id: Quest['id'], name: string, need = 1, given = 2): Quest => ({ id, name, need, stones: given });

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

function done({ id }: Quest): number {
  if (id === 'toadyPay') return paidToday();
  const count = PlayerInfo.questData[id]?.[0] ?? 0;
  return id === 'onLine' ? Math.floor(count / 60) : count;
}

/** Returns whether the quest is impossible at the moment, because nothing can be bought. */
const isClosed = ({ id }: Quest): boolean => id === 'toadyPay' && Global.cantPay;

export const questLadder: RewardList = {
  size: QUESTS.length,
  title: (at) => QUESTS[at].name,
  gifts: (at) => [item(ITEM.wishStone, QUESTS[at].stones)],
  state(at): RewardState {
    const record = wishRecord();
    if (!record || isClosed(QUESTS[at])) return 'over';
    if (record.questGeted[QUESTS[at].id]) return 'taken';
    return done(QUESTS[at]) >= QUESTS[at].need ? 'take' : 'short';
  },
  progress: (at) => [done(QUESTS[at]), QUESTS[at].need],
  mark(at) {
    const record = wishRecord();
    if (record) record.questGeted[QUESTS[at].id] = 1;
  },
};

/** Returns the indexes of the quests in display order: those closest to their goal first, claimed ones last. */
export function questOrder(): number[] {
  const rank = (at: number): number => (questLadder.state(at) === 'taken' ? -1 : done(QUESTS[at]) / QUESTS[at].need);
  return QUESTS.flatMap((one, at) => (isClosed(one) ? [] : at)).sort((a, b) => rank(b) - rank(a));
}

/* k */

/** Returns whether the player can choose a cannon, or has enough stones for the chosen one. */
export const targetCalls = (): boolean => target() === undefined || held(ITEM.wishStone) >= WISH_PRICE;

/** Returns whether any page of the event has something to do. */
export const hasWishRedDot = (): boolean =>
  wishRecord() !== undefined && (targetCalls() || hasClaimable(signLadder) || hasClaimable(questLadder));
