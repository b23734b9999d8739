import type { TimerApi } from '../../contracts/services.ts';
import { Component } from '../../engine/component.ts';
import { Global, game, Main, PlayerInfo, publish, Share } from '../../singletons.ts';
import { checkConnectResponse, isOffline } from '../connection.ts';
import { checkYueka } from '../monthCards.ts';
import { hasJumped, now } from '../now.ts';
import { addQuestNum } from '../quests.ts';
import { eventDay, getNormalTime } from './days.ts';
import { turnDay } from './turnDay.ts';
import { waitForTime } from './waitForTime.ts';

/** Shorter pauses earn nothing. */
const LEAST_AWAY = 120;

/** In seconds: so often somebody looks whether a lost connection has come back. */
const LOOK = 2;

/** Building charges also come back while the game is closed. */
function refillCharges(seconds: number): void {
  const { userData } = PlayerInfo;
  const { addBoxMaxNum, addBoxDisCd } = Global;
  if (userData.addNum >= addBoxMaxNum) return;
  userData.addNum = Math.min(addBoxMaxNum, userData.addNum + Math.floor(seconds / addBoxDisCd));
}

/** A clock that was once ahead has left times behind that would hold up the player until they come. */
function forgetFuture(present: number): void {
  const { userData } = PlayerInfo;
  if (userData.rankMoneyTime! > present) userData.rankMoneyTime = present;
  const { pet } = userData;
  if (pet.yt! > present) pet.yt = present - 1000 * (pet.youliTime ?? 0);
}

/**
 * Up to when the time has been counted. A clock that was set back counts on from where it is; once it has come past the
 * latest moment, nothing before that counts again.
 */
function countedTo(present: number): number {
  const { timeData } = PlayerInfo;
  const last = Number(timeData.lastDate) || present;
  const latest = Math.max(last, Number(timeData.latest) || 0);
  if (latest > present) {
    timeData.latest = latest;
    return last;
  }
  delete timeData.latest;
  return latest;
}

export interface Routine {
  /** Each makes something as it is in the morning, in this order. */
  newDay: readonly (() => void)[];
  /** What goes on with every second. */
  passing: readonly ((seconds: number) => void)[];
  /** Seasons that end only while the game is closed. */
  start(): void;
  /** Meets the player on a new day. */
  greet(): void;
}

/** Follows the time of day: counts the seconds in the game and away from it, and begins each new day. */
export class Clock extends Component implements TimerApi {
  readonly getNormalTime = getNormalTime;
  readonly #routine: Routine;
  #eventDay = 0;
  #midnight = 0;

  constructor(routine: Routine) {
    super();
    this.#routine = routine;
    publish('timer', this);
  }

  protected override load(): void {
    PlayerInfo.userData.timeGiftT ??= now();
    refillCharges(this.#goOn(true));
    PlayerInfo.timeData.todyOpenTimes++;
    this.every(1, () => this.#tick());
    this.every(LOOK, () => isOffline() && checkConnectResponse());
  }

  #tick(): void {
    Share?.setRecordTime();
    if (!Main.onShowKey && hasJumped()) waitForTime();
    if (Main.onShowKey) return;
    Main.netSaveDisTimeForHide++;
    if (!isOffline()) this.#countOnline();
    addQuestNum('onLine');
    checkYueka();
    this.#goOn(false);
    this.#watchEvents();
    PlayerInfo.timeData.todyPlayTime++;
  }

  #countOnline(): void {
    const { userData } = PlayerInfo;
    userData.achievement.onLine++;
    userData.onlineTime = (userData.onlineTime ?? 0) + 1;
  }

  beginToday(): void {
    this.#turnDay();
    this.#watchEvents();
  }

  /** Events change with a day of their own, and some with the player's. */
  #watchEvents(): void {
    const present = now();
    const [today, midnight] = [eventDay(present), getNormalTime(present)];
    if (today === this.#eventDay && midnight === this.#midnight) return;
    this.#eventDay = today;
    this.#midnight = midnight;
    Main.reloadActivity?.();
  }

  /** Brings everything up to the present moment, and tells how many seconds that took. */
  #goOn(first: boolean): number {
    const { userData, timeData } = PlayerInfo;
    const present = now();
    const midnight = getNormalTime(present);
    Global.lastGetTime = present;
    game.updateCreazy(present, midnight, first);
    forgetFuture(present);
    this.#turnDay(first);

    const last = countedTo(present);
    const passed = Math.round((present - last) / 1000);
    const seconds = Math.max(0, passed);
    // What is left of a second counts for the next one; a clock that was set back goes on from there.
    timeData.lastDate = passed >= 0 ? last + 1000 * passed : present;
    const earns = seconds >= LEAST_AWAY && !userData.firstGame;
    // Kept until the player is paid for them, however often he leaves before that.
    if (earns) timeData.away = (Number(timeData.away) || 0) + seconds / 3600;
    if (earns || (first && timeData.away)) Main.open('getOffLineMoney');
    for (const pass of this.#routine.passing) pass(seconds);
    // A clock that stands still or was set back still ticks.
    PlayerInfo.countTime(Math.max(1, seconds));
    return seconds;
  }

  #turnDay(first = false): void {
    const { userData, timeData } = PlayerInfo;
    // Whoever has lost the account record keeps what he has done today.
    userData.lastLoginDayTime ??= getNormalTime(Number(timeData.lastDate) || now());
    const renew = () => {
      this.#watchEvents();
      if (first) this.#routine.start();
    };
    const changed = turnDay(getNormalTime(now()), () => this.#reset(), renew);
    if (first && !changed) renew();
    if (!changed) return;
    for (const key of ['userData', 'questData', 'shareData', 'insertAdData'] as const) PlayerInfo.saveUserData(key);
    Main.newDay();
    this.#routine.greet();
  }

  #reset(): void {
    Object.assign(PlayerInfo.timeData, { todyOpenTimes: 0, todyPlayTime: 0 });
    for (const reset of this.#routine.newDay) {
      try {
        reset();
      } catch (error) {
        // The others have their day all the same.
        console.error('new day', error);
      }
    }
  }
}
