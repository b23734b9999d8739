import type { GiftListOptions } from '../../contracts/shell.ts';
import { cardForLater } from '../../core/battlePass.ts';
import { pick } from '../../core/chance.ts';
import { decodeNum, encodeNum } from '../../core/encoding.ts';
import { isOpen } from '../../core/features.ts';
import { counted, type Gain, grant } from '../../core/gains.ts';
import { matchLevel } from '../../core/matchLevel.ts';
import { startMonthCard } from '../../core/monthCards.ts';
import { ownName } from '../../core/ownName.ts';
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
import { orderedAt } from './orderId.ts';
import { soldAs } from './sold.ts';

const MERGE_ROOM = 1;
const MERGE_PACK_LEVEL = 10;

function raiseMergeRoom(): void {
  const { research4 } = PlayerInfo.researchData;
  research4[MERGE_ROOM] = encodeNum(Math.max(MERGE_PACK_LEVEL, decodeNum(research4[MERGE_ROOM])));
  PlayerInfo.saveUserData('researchData');
  Main.updateTechnologyAttr();
}

/** Some items work as soon as they have been paid for. */
function putToWork(id: number): void {
  const card = cardOf(id);
  if (card !== undefined) startMonthCard(card);
  else if (id === ITEM.mergePack) raiseMergeRoom();
}

/** The bonus of a first purchase is used up. True when that brings all of them back. */
function closeFirstPay(yuan: number): boolean {
  const { firstPay } = PlayerInfo.userData.vip;
  if (!firstPay?.[yuan]) return false;
  firstPay[yuan] = 0;
  return reopenFirstPay(firstPay);
}

/** Nobody fights with a list before his eyes. */
const isFighting = (): boolean => Boolean(game.banPick || game.zhandou || fights.now);

/** Over the store or the window that has sold it; anywhere else when its turn comes. */
function show(gains: readonly Gain[], options: GiftListOptions): void {
  const here = (Main.nowIndex === PAGE.store || Main.covered) && !isFighting();
  Main.open(here ? 'getGiftItem' : { name: 'getGiftItem', turn: 'last' }, gains, options);
}

/** Whoever pays for the first time gets a star cannon with it. */
const THANKS: Gain = { kind: 'cannon', id: 117, num: 1, star: 1 };

const OF_DAY: readonly { gain: Gain; name: string }[] = [
  { gain: { kind: 'cannon', id: 112, num: 2 }, name: '光明炮' },
  { gain: { kind: 'cannon', id: 212, num: 2 }, name: '暗影炮' },
];

/** Some channels thank for the first payment of a day. */
function thanksOfDay() {
  const { userData } = PlayerInfo;
  if (!channel.dailyCannons || userData.todyChargeGift_ruzo7 === 0) return undefined;
  userData.todyChargeGift_ruzo7 = 0;
  return OF_DAY[pick([1, 1])];
}

/** Gives what has been paid for, with all that hangs on the payment. Nothing of it waits: the window only shows it. */
export function handOver(order: OrderRecord): void {
  timer?.beginToday();
  const { userData } = PlayerInfo;
  const { goods: name, yuan } = order;
  const { gives, note } = soldAs(order);
  const isFirst = decodeNum(userData.vip.payNum) === 0;
  const daily = thanksOfDay();
  const gains = counted([...gives, ...(daily ? [daily.gain] : []), ...(isFirst ? [THANKS] : [])]);
  const level = matchLevel();
  let news: (string | false | undefined)[] = [];
  // First the list: what else the gains have to tell waits until it has closed.
  if (gains.length > 0) {
    show(gains, {
      title: '购买成功',
      prize: name === 'diamonds' ? 'prize/diamond' : 'prize/chest-gold',
      named: true,
      note: (name === 'passCard' && cardForLater()) || note,
      closed() {
        for (const text of news) if (text) tip(text, 2);
      },
    });
  }

  userData.parRecord.push(order.id);
  grant(gains);
  for (const gain of gains) if (gain.kind === 'item') putToWork(gain.id);
  ruleOf(name).also?.(order);
  const reopened = name === 'diamonds' && closeFirstPay(yuan);
  countPayment(yuan);
  delete Global.ttShowAD;
  PlayerInfo.saveUserData('userData');
  reportPayment({ id: order.id, yuan, at: orderedAt(order.id) }, { id: userData.id, name: ownName() });
  Main.netSaveData(true);
  news = [
    name === 'losePack' && !isOpen('shadow') && `魔法炮将在${FEATURES.shadow.from}关后解锁`,
    name === 'passPack' && '两月卡已成功激活，可以去进阶战令了',
    matchLevel() > level && '对战等级已提升！',
    raiseVip() && 'VIP等级已提升！',
    reopened && '各档位首充状态已刷新',
    daily && `获得每日首充奖励【12阶${daily.name}x2】`,
    isFirst && '获得首充奖励【圣光·boss杀手】',
  ];
}
