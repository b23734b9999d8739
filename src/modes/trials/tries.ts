import type { FightResult } from '../../battle/core/model.ts';
import { type Cost, canPay, spend } from '../../core/costs.ts';
import { increment } from '../../core/counters.ts';
import { decodeNum, encodeNum, ONE, ZERO } from '../../core/encoding.ts';
import { shownBestStage } from '../../core/features.ts';
import { type Gain, grant } from '../../core/gains.ts';
import { addQuestNum } from '../../core/quests.ts';
import type { BigNum, TrialRecord } from '../../core/records.ts';
import { fill, isRecord } from '../../core/shape.ts';
import { tip } from '../../core/tip.ts';
import { pvpXZ2 } from '../../core/values.ts';
import { hasVipFeature, vipLevelFor } from '../../core/vip.ts';
import { vipDemonTries, vipTowerTries } from '../../data/vip.ts';
import { fights, Global, Main, PlayerInfo } from '../../singletons.ts';
import { resetLineUpAfter } from './lineUp.ts';
import { prizesOf, TRIALS, type TrialName, trialStage } from './trials.ts';

/** Seconds that a fight adds to the online-time achievement. A victory adds them again. */
const ONLINE_SECONDS = 30;

/** Returns the number of free tries per day. */
export function dailyTries(trial: TrialName): number {
  const { lv } = PlayerInfo.userData.vip;
  if (trial === 'mowang') return vipDemonTries(lv);
  return Global.payGame ? (vipTowerTries[lv] ?? 3) : 2;
}

const recordOf = (trial: TrialName): TrialRecord | undefined => PlayerInfo.userData[trial === 'slt' ? 'slt' : 'mow'];

const isValidHp = (hp: unknown): boolean => isRecord(hp) && Number(hp.value) > 0 && Number(hp.unit) >= 0;

/** Creates the records of the trials on the first visit, and replaces damaged values. */
export function beginTrials(): void {
  const { userData } = PlayerInfo;
  userData.slt = isRecord(userData.slt) ? userData.slt : {};
  userData.mow = isRecord(userData.mow) ? userData.mow : {};
  const { slt, mow } = userData;
  fill(slt, { stage: ONE, freeTime: encodeNum(dailyTries('slt')), spe: ZERO, ...(!Global.payGame && { adNum: 0 }) });
  fill(mow, { stage: ONE, freeTime: encodeNum(dailyTries('mowang')) });
  if (mow.mwHP && !isValidHp(mow.mwHP)) delete mow.mwHP;
  if (mow.dmg && !isValidHp(mow.dmg)) delete mow.dmg;
  PlayerInfo.saveUserData('userData');
}

/** Returns the next stage to beat, from 1. */
export const nextStage = (trial: TrialName): number => Math.max(1, decodeNum(recordOf(trial)?.stage));

/** Returns the number of free tries left today. Before the first visit there is no record of them. */
export const freeTries = (trial: TrialName): number => {
  const left = recordOf(trial)?.freeTime;
  return left === undefined ? dailyTries(trial) : decodeNum(left);
};

/** Returns the price of a try after the free ones are used up. */
export const costOf = (trial: TrialName): Extract<Cost, { kind: 'item' }> => ({
  kind: 'item',
  id: TRIALS[trial].key,
  num: trial === 'slt' ? Math.min(10, 1 + Math.floor(nextStage(trial) / 20)) : 1,
});

export const canTry = (trial: TrialName): boolean => freeTries(trial) > 0 || canPay(costOf(trial));

/** Uses a free try or pays for one. Call `canTry` first. */
export function payTry(trial: TrialName): void {
  if (freeTries(trial) > 0) increment(recordOf(trial)!, 'freeTime', -1);
  else spend(costOf(trial));
  if (trial === 'slt') addQuestNum('sltPlay');
  PlayerInfo.userData.achievement.onLine += ONLINE_SECONDS;
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
}

/** Returns the initial hit points of the demon king. */
export const fullHp = (stage: number): BigNum => fights.monsterHp(trialStage('mowang', stage).difficulty);

/** Returns the demon king's initial and remaining hit points. They carry over from one try to the next. */
export function demonHp(): { full: BigNum; left: BigNum } {
  const full = fullHp(nextStage('mowang'));
  return { full, left: PlayerInfo.userData.mow?.mwHP ?? full };
}

/** Returns the number of defeats by the demon king. Each one increases the damage of the cannons in both trials. */
export const losses = (): number => Number(PlayerInfo.userData.mow?.lt) || 0;

/** Returns the highest additional speed that the player has unlocked: 0, 1 or 2. */
function maxSpeedBonus(): number {
  const stage = shownBestStage();
  if (Global.payGame) {
    if (hasVipFeature('tripleTrial')) return 2;
    return hasVipFeature('doubleTrial') || stage >= 2000 ? 1 : 0;
  }
  if (stage >= 500) return 2;
  return stage >= 200 ? 1 : 0;
}

/** Returns the message for players who haven't unlocked any additional speed. */
const speedLockedText = (): string =>
  Global.payGame ? `需要VIP${vipLevelFor('doubleTrial')}或主线闯关达到2000关` : '需要主线闯关达到200关，3倍需要500关';

/**
 * Switches to the next speed, after the highest one back to normal. Returns false and shows a message if the player
 * hasn't unlocked any.
 */
export function cycleSpeed(): boolean {
  const max = maxSpeedBonus();
  if (max === 0) {
    tip(speedLockedText(), { width: 600 });
    return false;
  }
  PlayerInfo.userData.slt!.spe = encodeNum((speedBonus() + 1) % (max + 1));
  PlayerInfo.saveUserData('userData');
  return true;
}

/** Returns the selected additional speed: 0 is normal, 1 double, 2 triple. */
export const speedBonus = (): number => Math.min(decodeNum(PlayerInfo.userData.slt?.spe), maxSpeedBonus());

/* Fights */

const rounded = ({ value, unit }: BigNum): BigNum => ({ value: pvpXZ2(value), unit });

/** Saves the result of a fight and grants the rewards of a victory. */
export function saveResult(trial: TrialName, result: FightResult): Gain[] {
  const { mow, achievement } = PlayerInfo.userData;
  const stage = nextStage(trial);
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
  if (!result.won) {
    if (trial === 'mowang') {
      Object.assign(mow!, { lt: losses() + 1, mwHP: rounded(result.hp), dmg: rounded(result.damage) });
    }
    return [];
  }
  const gains = grant(prizesOf(trial, stage));
  increment(recordOf(trial)!, 'stage');
  if (trial === 'slt') resetLineUpAfter(stage);
  else for (const field of ['lt', 'mwHP', 'dmg'] as const) delete mow![field];
  achievement.onLine += ONLINE_SECONDS;
  return gains;
}
