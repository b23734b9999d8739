import type { GiftListOptions } from '../../contracts/shell.ts';
import { cardForLater } from '../../core/battlePass.ts';
import { pick } from '../../core/chance.ts';
import { decodeNum, encodeNum } from '../../core/encoding.ts';
import { isOpen } from '../../core/features.ts';
import { type Gain, grant, withFixedGold } from '../../core/gains.ts';
import { matchLevel } from '../../core/matchLevel.ts';
import { startMonthCard } from '../../core/monthCards.ts';
import { playerName } from '../../core/playerName.ts';
import { countPayment, reopenFirstPay } from '../../core/purchases.ts';
import type { OrderRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { FEATURES } from '../../data/features.ts';
import { ITEM } from '../../data/itemIds.ts';
import { cardOf } from '../../data/monthCards.ts';
import { PAGE } from '../../data/pages.ts';
import { channel } from '../../host/channel.ts';
import { reportPayment } from '../../host/pageCalls.ts';
import { fights, Global, game, Main, PlayerInfo, timer } from '../../singletons.ts';
import { raiseVip } from '../vipRules.ts';
import { ruleOf } from './goodsRules.ts';
import { orderContents } from './orderContents.ts';
import { orderedAt } from './orderId.ts';

/** Index of the technology that the merge pack raises, and the level that it then has at least. */
const MERGE_TECHNOLOGY = 1;
const MERGE_PACK_LEVEL = 10;

function raiseMergeTechnology(): void {
  const { research4 } = PlayerInfo.researchData;
  research4[MERGE_TECHNOLOGY] = encodeNum(Math.max(MERGE_PACK_LEVEL, decodeNum(research4[MERGE_TECHNOLOGY])));
  PlayerInfo.saveUserData('researchData');
  Main.updateTechnologyAttr();
}

/** Activates items that take effect as soon as they are paid for. */
function activateItem(id: number): void {
  const card = cardOf(id);
  if (card !== undefined) startMonthCard(card);
  else if (id === ITEM.mergePack) raiseMergeTechnology();
}

/** Uses up the first-purchase bonus of this price. Returns whether this has renewed the bonuses of all prices. */
function closeFirstBonus(yuan: number): boolean {
  const { firstPay } = PlayerInfo.userData.vip;
  if (!firstPay?.[yuan]) return false;
  firstPay[yuan] = 0;
  return reopenFirstPay(firstPay);
}

/** Returns whether the player is in a match, which no popup should cover. */
const isFighting = (): boolean => Boolean(game.banPick || game.zhandou || fights.now);

/** Shows the goods at once if the player is in the store or in a window. Otherwise the popup waits for its turn. */
function showGoods(gains: readonly Gain[], options: GiftListOptions): void {
  const showsNow = (Main.nowIndex === PAGE.store || Main.covered) && !isFighting();
  Main.open(showsNow ? 'getGiftItem' : { name: 'getGiftItem', turn: 'last' }, gains, options);
}

/** A star cannon on top of the player's first payment. */
const FIRST_PAYMENT_GIFT: Gain = { kind: 'cannon', id: 117, num: 1, star: 1 };

const DAILY_GIFTS: readonly { gain: Gain; name: string }[] = [
  { gain: { kind: 'cannon', id: 112, num: 2 }, name: '光明炮' },
  { gain: { kind: 'cannon', id: 212, num: 2 }, name: '暗影炮' },
];

/** Returns the cannons that some channels add to the first payment of a day, and marks them as given. */
function takeDailyGift() {
  const { userData } = PlayerInfo;
  if (!channel.dailyCannons || userData.todyChargeGift_ruzo7 === 0) return undefined;
  userData.todyChargeGift_ruzo7 = 0;
  return DAILY_GIFTS[pick([1, 1])];
}

/**
 * Grants the goods of a paid order and everything else that depends on the payment. This happens at once; the popup
 * only shows it.
 */
export function grantOrder(order: OrderRecord): void {
  timer?.beginToday();
  const { userData } = PlayerInfo;
  const { goods: name, yuan } = order;
  const { gives, note } = orderContents(order);
  const isFirst = decodeNum(userData.vip.payNum) === 0;
  const dailyGift = takeDailyGift();
  const gains = withFixedGold([
    ...gives,
    ...(dailyGift ? [dailyGift.gain] : []),
    ...(isFirst ? [FIRST_PAYMENT_GIFT] : []),
  ]);
  const level = matchLevel();
  let messages: (string | false | undefined)[] = [];
  // Open the list first, so that popups which the gains may trigger wait until it is closed.
  if (gains.length > 0) {
    showGoods(gains, {
      title: '购买成功',
      prize: name === 'diamonds' ? 'prize/diamond' : 'prize/chest-gold',
      named: true,
      note: (name === 'passCard' && cardForLater()) || note,
      closed() {
        for (const text of messages) if (text) tip(text, { timeScale: 2 });
      },
    });
  }

  userData.parRecord.push(order.id);
  grant(gains);
  for (const gain of gains) if (gain.kind === 'item') activateItem(gain.id);
  ruleOf(name).afterPayment?.(order);
  const reopened = name === 'diamonds' && closeFirstBonus(yuan);
  countPayment(yuan);
  delete Global.ttShowAD;
  PlayerInfo.saveUserData('userData');
  reportPayment({ id: order.id, yuan, at: orderedAt(order.id) }, { id: userData.id, name: playerName() });
  Main.netSaveData(true);
  messages = [
    name === 'losePack' && !isOpen('shadow') && `魔法炮将在${FEATURES.shadow.from}关后解锁`,
    name === 'passPack' && '两月卡已成功激活，可以去进阶战令了',
    matchLevel() > level && '对战等级已提升！',
    raiseVip() && 'VIP等级已提升！',
    reopened && '各档位首充状态已刷新',
    dailyGift && `获得每日首充奖励【12阶${dailyGift.name}x2】`,
    isFirst && '获得首充奖励【圣光·boss杀手】',
  ];
}
