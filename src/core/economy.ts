import { channel } from '../host/channel.ts';
import { Global, monsters, PlayerInfo } from '../singletons.ts';
import { increment } from './counters.ts';
import { decodeNum, encodeNum } from './encoding.ts';
import { decodeGold, encodeGold } from './gold.ts';
import { NumMath } from './numMath.ts';
import type { BigNum } from './records.ts';

/** Adds gold if `add` is true. Otherwise subtracts it, but not below zero. */
export function moneyChange(amount: BigNum | number, add?: boolean): void {
  const { userData } = PlayerInfo;
  const current = decodeGold(userData.monT) ?? userData.money;
  userData.money = add ? NumMath.add(current, amount) : NumMath.minuse(current, amount);
  userData.monT = encodeGold(userData.money);
  PlayerInfo.saveUserData('userData');
}

export function diamondChange(delta: number, current?: number): void {
  const { userData } = PlayerInfo;
  userData.diamond = encodeNum((current || decodeNum(userData.diamond)) + delta);
  if (delta < 0) increment(userData.activity.useUP, 1, -delta);
  PlayerInfo.saveUserData('userData');
}

export function gemChange(delta: number, current?: number): void {
  const { userData } = PlayerInfo;
  userData.gem = encodeNum((current || decodeNum(userData.gem)) + delta);
  PlayerInfo.saveUserData('userData');
}

/** Last stage whose gold unit is calculated as a double. Later ones need big numbers. */
const LAST_PLAIN_STAGE = 30000;
const GROWTH = 1.016;

function goldUnit(stage: number): BigNum {
  if (stage > LAST_PLAIN_STAGE) return NumMath.multi(NumMath.pow(GROWTH, stage + 1, LAST_PLAIN_STAGE), 5000);
  return NumMath.numberEToNum(Math.floor(5000 * GROWTH ** (stage + 1) - 4800));
}

/** Cached gold unit. It is needed for every kill, but only changes with the stage. */
let unitStage = -1;
let unit: BigNum = { unit: 0, value: 0 };

/** Returns the gold unit of the current stage. Prices and rewards are multiples of it. */
export function getStoreMoneyBaseNum(): BigNum {
  const { stage } = PlayerInfo.userData;
  if (stage !== unitStage) {
    unit = goldUnit(stage);
    unitStage = stage;
  }
  return channel.halfGold ? NumMath.multi(unit, 0.5) : unit;
}

/** Returns the gold for one kill in the current wave. */
export function getKillMoney(): BigNum {
  const bonus = (Global.gameConfig?.hdb ?? 1) * (1 + Global.stoneBuff.goldDrop);
  return NumMath.multi(getStoreMoneyBaseNum(), (0.05 * bonus) / Math.max(1, monsters.monsterCount));
}
