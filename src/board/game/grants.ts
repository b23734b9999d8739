import type { NamedReward, RewardAmount, RewardKind } from '../../contracts/board.ts';
import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import { REWARD_FLIGHTS } from '../../data/board.ts';
import { composeBoxs, Global, game, PlayerInfo } from '../../singletons.ts';

/** Rewards into the records. Callers save "userData". */

type ItemAmount = Exclude<RewardAmount, number | BigNum>;

/** Gold may be given in gold units of the stage. */
const goldOf = (gift: number | BigNum): BigNum =>
  typeof gift === 'number' ? NumMath.multi(Global.getStoreMoneyBaseNum(), gift) : gift;

/** False when the bag didn't take it. */
export function grant(kind: RewardKind, amount: RewardAmount, reason?: string): boolean {
  const { item } = REWARD_FLIGHTS[kind];
  if (item) return Global.addBagItemById('items', item, amount as number, null, reason) === 1;
  if (kind === 0) Global.moneyChange(amount as BigNum, true);
  else if (kind === 1) Global.diamondChange(amount as number, undefined, reason);
  else if (kind === 2) Global.gemChange(amount as number, undefined, reason);
  else {
    const { id, num, lv } = amount as ItemAmount;
    return Global.addBagItemById('items', id, num, lv, reason) === 1;
  }
  return true;
}

/** How an amount is told when it has arrived. */
export function amountText(amount: RewardAmount): string {
  if (typeof amount === 'number') return `+${amount}`;
  return `+${'num' in amount ? amount.num : NumMath.numToString(amount)}`;
}

/** How many pictures fly for it. */
export const picturesFor = (amount: RewardAmount): number =>
  typeof amount === 'object' && 'num' in amount ? Math.max(1, Math.min(10, amount.num)) : 10;

/** The kind of flight that shows a named reward; none for cannons and towers, which fly to the grid. */
export function flightOf(reward: NamedReward): [RewardKind, RewardAmount] | undefined {
  switch (reward.name) {
    case 'money':
      return [0, goldOf(reward.gift)];
    case 'diamond':
      return [1, reward.gift];
    case 'gem':
      return [2, reward.gift];
    case 'suiPian':
      return [3, reward.gift];
    case 'item':
      return [9, reward.gift];
    default:
      return undefined;
  }
}

function giveCannons(type: 1 | 2, { id, num, star }: { id: number; num: number; star?: number }): void {
  const level = id % 100;
  for (let i = 0; i < num; i++) composeBoxs.addBox(type, level, level > 12 ? star : undefined, true, true);
  game.checkIsNewPao(type, level, false, level > 30 ? star : undefined);
}

function giveTowers(count: number): void {
  for (let i = 0; i < count; i++) PlayerInfo.boxData.haveBoxType3.push({ lv: 1, d: { t: 0 } });
  PlayerInfo.saveUserData('boxData');
}

export function preGet(rewards: readonly NamedReward[], reason?: string): void {
  for (const reward of rewards) {
    const flight = flightOf(reward);
    if (flight) grant(...flight, reason);
    else if (reward.name === 'cannon') giveCannons(1, reward.gift);
    else if (reward.name === 'magic') giveCannons(2, reward.gift);
    else if (reward.name === 'talou') giveTowers(reward.gift.num);
  }
  PlayerInfo.saveUserData('userData');
}
