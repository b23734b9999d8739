import { itemCount } from '../../core/bag.ts';
import { pick } from '../../core/chance.ts';
import { decodeNum } from '../../core/encoding.ts';
import { grant } from '../../core/gains.ts';
import { currencyNames } from '../../data/gains.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import type { RunningEvent } from '../schedule.ts';
import { canDraw, isDrawn, isUnlocked, LAYER_PAYMENTS } from './doubleRules.ts';

/** Multipliers on the five cards of each layer. All cards are equally likely. */
const MULTIPLIERS = [
  [1.3, 1.5, 2, 2.5, 3],
  [1.5, 2, 2.5, 3, 4],
  [2, 2.5, 3, 4, 5],
  [2.5, 3, 4, 5, 6],
  [3, 4, 5, 6, 7],
  [4, 5, 6, 7, 8],
  [5, 6, 7, 8, 9],
  [6, 7, 8, 9, 10],
] as const;
const ODDS = [0.2, 0.2, 0.2, 0.2, 0.2] as const;

/** Currencies of the cost and the prizes. Each period of the event uses one of them. */
export const CURRENCIES = {
  diamond: { name: currencyNames.diamond, picture: 'icon/diamond' },
  gem: { name: currencyNames.gem, picture: 'icon/gem' },
  point: { name: '积分', picture: 'item/1023' },
} as const;
export type Currency = keyof typeof CURRENCIES;

type Amount = { kind: 'diamond' | 'gem'; num: number } | { kind: 'item'; id: number; num: number };
const amountOf = (currency: Currency, num: number): Amount =>
  currency === 'point' ? { kind: 'item', id: ITEM.points, num } : { kind: currency, num };

export function heldAmount(currency: Currency): number {
  if (currency === 'point') return itemCount(ITEM.points);
  return decodeNum(PlayerInfo.userData[currency]);
}

/** Returns the event's currency: the one of the first gift in its table. */
function currencyOf({ giftList }: RunningEvent): Currency {
  const id = giftList?.[0]?.gift?.[0]?.giftId;
  if (Number(id) === ITEM.points) return 'point';
  return id === 'gem' ? 'gem' : 'diamond';
}

/** A layer of the event, with the cost and the possible multipliers of its draw. */
export interface Layer {
  index: number;
  currency: Currency;
  /** Amount that the player must own to draw. It isn't deducted. */
  cost: number;
  multipliers: readonly number[];
}

/** Returns undefined if the event's table has too few rows. */
export function layersOf(event: RunningEvent): readonly Layer[] | undefined {
  const { giftList = [] } = event;
  if (giftList.length < LAYER_PAYMENTS.length) return undefined;
  const currency = currencyOf(event);
  return MULTIPLIERS.map((multipliers, index) => ({ index, currency, cost: giftList[index].need, multipliers }));
}

/** Returns the layer to show first: the lowest one that can be drawn, or else the highest unlocked one. */
export function firstLayer(): number {
  const layers = [...LAYER_PAYMENTS.keys()];
  return layers.find(canDraw) ?? layers.findLast(isUnlocked) ?? 0;
}

export function descriptionOf({ index, currency, cost, multipliers }: Layer): string {
  const { name } = CURRENCIES[currency];
  const choices = multipliers.map((multiplier) => `${multiplier}倍`).join('、');
  const average = multipliers.reduce((sum, multiplier, card) => sum + multiplier * ODDS[card], 0);
  return (
    `第${index + 1}层：抽卡消耗${cost}${name}，可随机抽到${choices}的暴击奖励（概率均为${100 * ODDS[0]}%）。\n` +
    `<color=#3BE101>暴击平均值为${Math.round(average * cost)}${name}，稳赚不赔！</color>`
  );
}

/** Returns the reason why the layer can't be drawn. */
export function refusalOf({ index, currency, cost }: Layer): string | undefined {
  if (isDrawn(index)) return '该层已被领取';
  if (!isUnlocked(index)) return '该层未解锁';
  return heldAmount(currency) >= cost ? undefined : `${CURRENCIES[currency].name}不足`;
}

export interface DrawResult {
  /** Index of the drawn card in the layer's `multipliers`. */
  card: number;
  /** The cost times the multiplier. It includes the cost, which the player has kept. */
  payout: number;
  gain: Amount;
}

/** Draws a card and grants its gain at once. Returns an error text if the layer can't be drawn. */
export function draw(layer: Layer): DrawResult | string {
  const refusal = refusalOf(layer);
  if (refusal) return refusal;
  const { index, currency, cost, multipliers } = layer;
  const { activity, achievement } = PlayerInfo.userData;
  const card = pick(ODDS);
  const payout = Math.round(multipliers[card] * cost);
  const gain = amountOf(currency, payout - cost);
  grant([gain]);
  activity.fanbei.push(index);
  achievement.onLine += 120 + 60 * index;
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
  return { card, payout, gain };
}
