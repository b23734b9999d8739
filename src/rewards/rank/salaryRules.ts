import { TOO_LITTLE } from '../../core/costs.ts';
import { raise } from '../../core/counters.ts';
import { getStoreMoneyBaseNum } from '../../core/economy.ts';
import { decodeNum } from '../../core/encoding.ts';
import { type Counted, type Gain, grant } from '../../core/gains.ts';
import { now } from '../../core/now.ts';
import { NumMath } from '../../core/numMath.ts';
import { reached } from '../../core/percent.ts';
import { addQuestNum } from '../../core/quests.ts';
import { SALARY_WORK, salaryLeft } from '../../core/salary.ts';
import { channel } from '../../host/channel.ts';
import { Global, Main, PlayerInfo } from '../../singletons.ts';

const CLAIMS_A_DAY = 12;
/** What can be halved, in ms. */
export const LEAST_HALVED = 3 * 60 * 60 * 1000;

/** Everybody from place 51 on earns the same; the first twice as much. */
const shareOf = (place: number): number => Math.max(50, 101 - place);

export function salaryOf(place: number): [gold: Counted, diamond: Counted, gem: Counted] {
  const { searchGold, searchDiamond, searchCrystal } = Global.stoneBuff;
  const share = shareOf(place);
  return [
    { kind: 'gold', num: NumMath.multi(getStoreMoneyBaseNum(), share * (1 + searchGold)) },
    { kind: 'diamond', num: reached(channel.salary * (1 + searchDiamond)) },
    { kind: 'gem', num: reached(channel.salary * share * (1 + searchCrystal)) },
  ];
}

/** `left` ms from now it is ready. */
function work(left = SALARY_WORK): void {
  PlayerInfo.userData.rankMoneyTime = now() - SALARY_WORK + left;
  PlayerInfo.saveUserData('userData');
}

/** Whoever works already goes on. */
export function startWork(): void {
  if (salaryLeft() === undefined) work();
}

/** The day has brought enough. */
export const hasAllSalaries = (): boolean => decodeNum(PlayerInfo.userData.rkmn) >= CLAIMS_A_DAY;

/** Pays what the player was promised, and he works for the next one. False when it isn't due. */
export function claimSalary(gains: readonly Gain[]): boolean {
  if (salaryLeft() !== 0 || hasAllSalaries()) return false;
  raise(PlayerInfo.userData, 'rkmn');
  grant(gains);
  addQuestNum('rankGetMoneyNum');
  work();
  return true;
}

/** Pays first: a wait that can't be shortened costs nothing. Tells what has come of it. */
export function halveWork(pay = () => true): string {
  const left = salaryLeft() ?? 0;
  if (left < LEAST_HALVED) return '减半失败，请尝试重新登录';
  if (!pay()) return TOO_LITTLE.diamond;
  work(Math.floor(left / 2));
  Main.netSaveData(true);
  return '时间减半成功！';
}
