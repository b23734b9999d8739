import { pick } from '../../core/chance.ts';
import { type Cost, canPay, spend, TOO_LITTLE } from '../../core/costs.ts';
import { type Gain, grant } from '../../core/gains.ts';
import { addQuestNum } from '../../core/quests.ts';
import { isNumber } from '../../core/shape.ts';
import { diamonds } from '../../data/gains.ts';
import { ITEM } from '../../data/itemIds.ts';
import { DIAMOND_POOL, SPIN_DIAMONDS, type WheelSector, wheel, wheelLimits } from '../../data/wheel.ts';
import { after } from '../../engine/clock.ts';
import { asked, said } from '../../host/asked.ts';
import { Global, Main, PlayerInfo } from '../../singletons.ts';

export type Times = 1 | 10;

/** Whoever draws answers with a sector for each spin, at once or a little later. */
export type Draw = (times: Times, answer: (sectors: readonly number[]) => void) => void;

const chances = wheel.map(({ chance }) => chance);
const drawHere: Draw = (times, answer) => answer(Array.from({ length: times }, () => pick(chances)));

/** The diamonds that all players win from together. It is asked all the time: a service gives what it has heard last. */
export type Pool = () => number;

let draw = drawHere;
export let sharedPool: Pool | undefined;

/** Puts a service in the place of the device. */
export function useDraw(it: Draw = drawHere, pool?: Pool): void {
  draw = it;
  sharedPool = pool;
}

const isPool = (it: unknown): boolean => isNumber(it) && it >= 0;
export const poolNow = (): number => Math.round(said(() => sharedPool?.() ?? DIAMOND_POOL, isPool, DIAMOND_POOL));

/** What a sector brings at the moment. */
export const gainOf = (sector: WheelSector): Gain =>
  'share' in sector ? diamonds(Math.round(sector.share * poolNow())) : sector.gain;

/** What the wheel has brought: it is the player's already. */
export interface Spun {
  sectors: readonly number[];
  gains: readonly Gain[];
}

/** Seconds until an answer comes too late. */
const PATIENCE = 2;
/** Counted for the time one has played. */
const SECONDS: Readonly<Record<Times, number>> = { 1: 60, 10: 300 };

/** Tickets pay for all spins or for none. */
export function costOf(times: Times): Cost {
  const tickets = { kind: 'item', id: ITEM.wheelTicket, num: times } as const;
  return canPay(tickets) ? tickets : { kind: 'diamond', num: SPIN_DIAMONDS * times };
}

const spinsToday = (): number => PlayerInfo.userData.zhuanpanCount ?? 0;

function refusal(times: Times): string | undefined {
  const level = Global.payGame ? Math.max(0, PlayerInfo.userData.vip.lv) : 0;
  if (spinsToday() >= (wheelLimits[level] ?? wheelLimits.at(-1)!)) {
    const more = Global.payGame && !Global.cantPay && level < wheelLimits.length - 1;
    return more ? '今日次数已达上限，可通过升级VIP提高' : '今日次数已达上限';
  }
  return canPay(costOf(times)) ? undefined : TOO_LITTLE.diamond;
}

/** Price, prizes and counters change together. */
function settle(times: Times, sectors: readonly number[]): Spun | string {
  const known = Array.isArray(sectors) && sectors.length === times && sectors.every((at) => wheel[at]);
  // Another spin may have come in between.
  const refused = known ? refusal(times) : '数据出错，请稍候再试';
  if (refused) return refused;
  spend(costOf(times));
  const gains = grant(sectors.map((at) => gainOf(wheel[at])));
  const { userData } = PlayerInfo;
  userData.zhuanpanCount = spinsToday() + times;
  userData.achievement.onLine += SECONDS[times];
  addQuestNum('zhuanpan', times);
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
  return { sectors, gains };
}

/** Tells once what has come of it, or why nothing has: then nothing is paid either. */
export function spin(times: Times, done: (result: Spun | string) => void): void {
  const refused = refusal(times);
  if (refused) {
    done(refused);
    return;
  }
  const giveUp = asked<readonly number[]>(
    (answer) => draw(times, answer),
    (sectors) => done(sectors ? settle(times, sectors) : '网络连接超时，请稍后再试'),
  );
  after(PATIENCE, giveUp);
}
