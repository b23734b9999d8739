import { NOT_ENOUGH } from '../../core/costs.ts';
import { increment } from '../../core/counters.ts';
import { getStoreMoneyBaseNum } from '../../core/economy.ts';
import { decodeNum } from '../../core/encoding.ts';
import { type FixedGain, type Gain, grant } from '../../core/gains.ts';
import { now } from '../../core/now.ts';
import { NumMath } from '../../core/numMath.ts';
import { floorWithTolerance } from '../../core/percent.ts';
import { addQuestNum } from '../../core/quests.ts';
import { SALARY_WORK, salaryLeft } from '../../core/salary.ts';
import { channel } from '../../host/channel.ts';
import { Global, Main, PlayerInfo } from '../../singletons.ts';

const DAILY_CLAIMS = 12;
/** Minimum remaining time that can be halved, in ms. */
export const MIN_HALVED_TIME = 3 * 60 * 60 * 1000;

/** Returns what the player can do about the salary: start to earn it, wait for it, or claim it. */
export function salaryState(): 'start' | 'wait' | 'claim' {
  const left = salaryLeft();
  if (left === undefined) return 'start';
  return left > 0 ? 'wait' : 'claim';
}

/** Returns the factor for a place: 100 for the first place, and 50 from place 51 on. */
const placeFactor = (place: number): number => Math.max(50, 101 - place);

/** Returns the salary for a place in the ranking. */
export function salaryOf(place: number): [gold: FixedGain, diamond: FixedGain, gem: FixedGain] {
  const { searchGold, searchDiamond, searchCrystal } = Global.stoneBuff;
  const factor = placeFactor(place);
  return [
    { kind: 'gold', num: NumMath.multi(getStoreMoneyBaseNum(), factor * (1 + searchGold)) },
    { kind: 'diamond', num: floorWithTolerance(channel.salary * (1 + searchDiamond)) },
    { kind: 'gem', num: floorWithTolerance(channel.salary * factor * (1 + searchCrystal)) },
  ];
}

/** Saves a start time with which the salary is ready in `left` ms. */
function setTimeLeft(left = SALARY_WORK): void {
  PlayerInfo.userData.rankMoneyTime = now() - SALARY_WORK + left;
  PlayerInfo.saveUserData('userData');
}

/** Starts the time for the salary, unless it is already running. */
export function startSalary(): void {
  if (salaryLeft() === undefined) setTimeLeft();
}

/** Returns whether the player has reached the daily limit. */
export const hasAllSalaries = (): boolean => decodeNum(PlayerInfo.userData.rkmn) >= DAILY_CLAIMS;

/** Grants the salary and starts the time for the next one. Returns false if the salary isn't due. */
export function claimSalary(gains: readonly Gain[]): boolean {
  if (salaryLeft() !== 0 || hasAllSalaries()) return false;
  increment(PlayerInfo.userData, 'rkmn');
  grant(gains);
  addQuestNum('rankGetMoneyNum');
  setTimeLeft();
  return true;
}

/** Halves the remaining time, and returns a message for the player. `pay` is only called if the time can be halved. */
export function halveTimeLeft(pay = () => true): string {
  const left = salaryLeft() ?? 0;
  if (left < MIN_HALVED_TIME) return '减半失败，请尝试重新登录';
  if (!pay()) return NOT_ENOUGH.diamond;
  setTimeLeft(Math.floor(left / 2));
  Main.netSaveData(true);
  return '时间减半成功！';
}
