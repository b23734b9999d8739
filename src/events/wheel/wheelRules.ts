import { pick } from '../../core/chance.ts';
import { type Cost, canPay, NOT_ENOUGH, spend } from '../../core/costs.ts';
import { type Gain, grant } from '../../core/gains.ts';
import { addQuestNum } from '../../core/quests.ts';
import { isNumber } from '../../core/shape.ts';
import { diamonds } from '../../data/gains.ts';
import { ITEM } from '../../data/itemIds.ts';
import { DIAMOND_POOL, SPIN_DIAMONDS, type WheelSector, wheel, wheelLimits } from '../../data/wheel.ts';
import { after } from '../../engine/clock.ts';
import { askOnce, valueOr } from '../../host/askOnce.ts';
import { Global, Main, PlayerInfo } from '../../singletons.ts';

export type Times = 1 | 10;

/** Draws one winning sector for each spin. It must call `answer` within `DRAW_TIMEOUT` seconds. */
export type Draw = (times: Times, answer: (sectors: readonly number[]) => void) => void;

const chances = wheel.map(({ chance }) => chance);
const drawLocally: Draw = (times, answer) => answer(Array.from({ length: times }, () => pick(chances)));

/**
 * Returns the size of the diamond pool that all players share. The game calls this often, so a service should return
 * its latest known value.
 */
export type Pool = () => number;

let draw = drawLocally;
/** The service's diamond pool, if there is one. */
export let sharedPool: Pool | undefined;

/**
 * Replaces the built-in draw by a service, which may also have a shared pool. Without arguments, restores the built-in
 * one.
 */
export function useDraw(service: Draw = drawLocally, pool?: Pool): void {
  draw = service;
  sharedPool = pool;
}

const isPoolSize = (value: unknown): boolean => isNumber(value) && value >= 0;
/** Returns the current size of the diamond pool. Without a service it is constant. */
export const poolSize = (): number =>
  Math.round(valueOr(() => sharedPool?.() ?? DIAMOND_POOL, isPoolSize, DIAMOND_POOL));

/** Returns the current prize of a sector. Some sectors win a share of the diamond pool. */
export const gainOf = (sector: WheelSector): Gain =>
  'share' in sector ? diamonds(Math.round(sector.share * poolSize())) : sector.gain;

/** Result of paid spins. The prizes have already been granted. */
export interface SpinResult {
  sectors: readonly number[];
  gains: readonly Gain[];
}

/** Timeout for the draw, in seconds. */
const DRAW_TIMEOUT = 2;
/** Online time that the spins add to the player's total, in seconds. */
const ONLINE_SECONDS: Readonly<Record<Times, number>> = { 1: 60, 10: 300 };

/** Returns the price in tickets if the player has enough for all spins, otherwise in diamonds. */
export function costOf(times: Times): Cost {
  const tickets = { kind: 'item', id: ITEM.wheelTicket, num: times } as const;
  return canPay(tickets) ? tickets : { kind: 'diamond', num: SPIN_DIAMONDS * times };
}

const spinsToday = (): number => PlayerInfo.userData.zhuanpanCount ?? 0;

/** Returns the reason why the player can't spin now. */
function refusalOf(times: Times): string | undefined {
  const level = Global.payGame ? Math.max(0, PlayerInfo.userData.vip.lv) : 0;
  if (spinsToday() >= (wheelLimits[level] ?? wheelLimits.at(-1)!)) {
    const canRaiseLimit = Global.payGame && !Global.cantPay && level < wheelLimits.length - 1;
    return canRaiseLimit ? '今日次数已达上限，可通过升级VIP提高' : '今日次数已达上限';
  }
  return canPay(costOf(times)) ? undefined : NOT_ENOUGH.diamond;
}

/** Pays for the spins, grants the prizes and updates the counters. Returns an error text if the spins can't be paid. */
function payAndGrant(times: Times, sectors: readonly number[]): SpinResult | string {
  const isValid = Array.isArray(sectors) && sectors.length === times && sectors.every((sector) => wheel[sector]);
  // Check again: another spin may have been paid in the meantime.
  const refusal = isValid ? refusalOf(times) : '数据出错，请稍候再试';
  if (refusal) return refusal;
  spend(costOf(times));
  const gains = grant(sectors.map((sector) => gainOf(wheel[sector])));
  const { userData } = PlayerInfo;
  userData.zhuanpanCount = spinsToday() + times;
  userData.achievement.onLine += ONLINE_SECONDS[times];
  addQuestNum('zhuanpan', times);
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
  return { sectors, gains };
}

/** Draws and pays for the spins. Calls `done` once, with the result or with an error text if nothing was paid. */
export function spin(times: Times, done: (result: SpinResult | string) => void): void {
  const refusal = refusalOf(times);
  if (refusal) {
    done(refusal);
    return;
  }
  const giveUp = askOnce<readonly number[]>(
    (answer) => draw(times, answer),
    (sectors) => done(sectors ? payAndGrant(times, sectors) : '网络连接超时，请稍后再试'),
  );
  after(DRAW_TIMEOUT, giveUp);
}
