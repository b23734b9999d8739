import { grant } from '../core/gains.ts';
import { yuekaLastTime } from '../core/monthCards.ts';
import { pageTip } from '../core/tip.ts';
import { itemConfig } from '../data/items.ts';
import { monthCards } from '../data/monthCards.ts';
import { Global, Main, PlayerInfo, Store } from '../singletons.ts';
import type { PaymentMethod } from '../ui/buyButton.ts';

/** How a month card is shown in the store, and what its button does. */
interface MonthCardOffer {
  title: string;
  picture: string;
  note: string;
  method: PaymentMethod;
  price: string;
  /** Whether there are diamonds to claim. */
  hasRedDot: boolean;
  tapped(): void;
}

export const isOwned = (card: 0 | 1): boolean => PlayerInfo.userData.yk.have[card] === 1;

function isClaimable(card: 0 | 1): boolean {
  return isOwned(card) && !PlayerInfo.userData.yk.todyGet[card];
}

function timeLeft(card: 0 | 1): string {
  const { d, h } = yuekaLastTime(card) || { d: 0, h: 0 };
  if (!d && !h) return '即将到期';
  return `剩余${d ? `${d}天` : ''}${h ? `${h}小时` : ''}`;
}

function claim(card: 0 | 1): void {
  if (!isClaimable(card)) {
    pageTip('今天已经领过了');
    return;
  }
  const { diamonds } = monthCards[card];
  PlayerInfo.userData.yk.todyGet[card] = 1;
  Main.showGetMoney(grant([{ kind: 'diamond', num: diamonds }]), { note: `领取成功，获得${diamonds}钻石` });
}

/** Returns what the store shows for a month card: its price, or the diamonds of the day if the player owns it. */
export function monthCardOffer(card: 0 | 1): MonthCardOffer {
  const { item, picture, yuan, diamonds } = monthCards[card];
  const look = { title: itemConfig[item].name, picture, hasRedDot: isClaimable(card) };
  if (!isOwned(card)) {
    const note = `30天，每天领${diamonds}钻石`;
    return { ...look, note, method: 'money', price: `${yuan}元`, tapped: () => Store?.order('monthCard', yuan) };
  }
  const [method, price] = look.hasRedDot
    ? (['free', `领取${diamonds}钻石`] as const)
    : (['unavailable', '已领取'] as const);
  return { ...look, note: timeLeft(card), method, price, tapped: () => claim(card) };
}

/** Returns whether there are diamonds to claim, or cards on sale that the player hasn't seen since the game started. */
export const hasMonthCardRedDot = (seen: boolean): boolean =>
  Global.payGame && (isClaimable(0) || isClaimable(1) || !(Global.cantPay || seen || isOwned(0) || isOwned(1)));
