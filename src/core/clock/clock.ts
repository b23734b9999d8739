import type { TimerApi } from '../../contracts/services.ts';
import { Component } from '../../engine/component.ts';
import { Global, game, Main, PlayerInfo, publish, Share } from '../../singletons.ts';
import { checkConnectResponse, isOffline } from '../connection.ts';
import { checkYueka } from '../monthCards.ts';
import { hasClockJumped, now } from '../now.ts';
import { addQuestNum } from '../quests.ts';
import { eventDay, getNormalTime, hasLostDate, isNewDay } from './days.ts';
import { waitForTime } from './waitForTime.ts';

/** Shortest absence that earns gold, in seconds. */
const MIN_AWAY = 120;

/** Seconds between two checks of a lost connection. */
const CONNECTION_CHECK = 2;

/** Adds the building charges that came back while the game was closed. */
function refillCharges(seconds: number): void {
  const { userData } = PlayerInfo;
  const { addBoxMaxNum, addBoxDisCd } = Global;
  if (userData.addNum >= addBoxMaxNum) return;
  userData.addNum = Math.min(addBoxMaxNum, userData.addNum + Math.floor(seconds / addBoxDisCd));
}

/** Moves start times from the future to the present. A wrong clock has set them, and the player would wait too long. */
function limitToPresent(present: number): void {
  const { userData } = PlayerInfo;
  if (userData.rankMoneyTime! > present) userData.rankMoneyTime = present;
  const { pet } = userData;
  if (pet.yt! > present) pet.yt = present - 1000 * (pet.youliTime ?? 0);
}

/** Returns the whole seconds since the last call, also if the game was closed meanwhile. Never negative. */
function countSeconds(present: number): number {
  const { timeData } = PlayerInfo;
  const saved = Number(timeData.lastDate) || present;
  // If the device has lost its date or just got it back, the difference would be decades.
  const last = hasLostDate(saved) === hasLostDate(present) ? saved : present;
  const seconds = Math.round((present - last) / 1000);
  // The remaining fraction of a second counts towards the next call.
  timeData.lastDate = seconds < 0 ? present : last + 1000 * seconds;
  return Math.max(0, seconds);
}

/** What other features do as time passes. */
interface ClockTasks {
  /** Daily resets, in this order. */
  newDay: readonly (() => void)[];
  /** Called every second, and once with the whole time that the player was away. */
  timePassed: readonly ((seconds: number) => void)[];
  /** Called when the game starts: renews seasons that never end while the game is running. */
  start(): void;
  /** Opens what the player sees first on a new day. */
  openDailyWindows(): void;
}

/** The game's clock: counts the seconds in the game and away from it, and begins each new day. */
export class Clock extends Component implements TimerApi {
  readonly getNormalTime = getNormalTime;
  readonly #tasks: ClockTasks;
  /** Days for which the events were last read: the day in UTC+8 and the player's local midnight. */
  #eventDays = '';

  constructor(tasks: ClockTasks) {
    super();
    this.#tasks = tasks;
    publish('timer', this);
  }

  protected override load(): void {
    PlayerInfo.userData.timeGiftT ??= now();
    refillCharges(this.#advance(true));
    PlayerInfo.timeData.todyOpenTimes++;
    this.every(1, () => this.#tick());
    this.every(CONNECTION_CHECK, () => isOffline() && checkConnectResponse());
  }

  #tick(): void {
    Share?.setRecordTime();
    if (!Main.onShowKey && hasClockJumped()) waitForTime();
    if (Main.onShowKey) return;
    Main.netSaveDisTimeForHide++;
    if (!isOffline()) this.#countOnline();
    addQuestNum('onLine');
    checkYueka();
    this.#advance(false);
    PlayerInfo.timeData.todyPlayTime++;
  }

  #countOnline(): void {
    const { userData } = PlayerInfo;
    userData.achievement.onLine++;
    userData.onlineTime = (userData.onlineTime ?? 0) + 1;
  }

  /** Applies the time since the last call, and returns it in seconds. `first` is true when the game starts. */
  #advance(first: boolean): number {
    const { userData, timeData } = PlayerInfo;
    const present = now();
    Global.lastGetTime = present;
    game.updateCreazy(present, getNormalTime(present), first);
    limitToPresent(present);
    this.beginToday(first);

    const seconds = countSeconds(present);
    const earns = seconds >= MIN_AWAY && !userData.firstGame;
    // The hours stay in the save until the player has been paid for them.
    if (earns) timeData.away = (Number(timeData.away) || 0) + seconds / 3600;
    if (earns || (first && timeData.away)) Main.open('getOffLineMoney');
    for (const pass of this.#tasks.timePassed) pass(seconds);
    // Count at least one second, even if the clock has been set back.
    PlayerInfo.countTime(Math.max(1, seconds));
    return seconds;
  }

  /** Begins a new day if the date has changed. `first` is true when the game starts. */
  beginToday(first = false): void {
    const { userData, timeData } = PlayerInfo;
    const midnight = getNormalTime(now());
    // The day is missing after damage to the record. Continue the last known day, so that today's limits stay used.
    userData.lastLoginDayTime ??= getNormalTime(Number(timeData.lastDate) || now());
    const isNew = isNewDay(userData.lastLoginDayTime, midnight);
    if (isNew) {
      userData.lastLoginDayTime = midnight;
      this.#runDailyResets();
    }
    this.#updateEvents(midnight);
    // Before the daily windows, so that the rewards of the last season are shown first.
    if (first) this.#tasks.start();
    if (!isNew) return;
    for (const key of ['userData', 'questData', 'shareData', 'insertAdData'] as const) PlayerInfo.saveUserData(key);
    Main.newDay();
    this.#tasks.openDailyWindows();
  }

  /** Reads the events again if their day or the player's day has changed. */
  #updateEvents(midnight: number): void {
    const days = `${eventDay(now())} ${midnight}`;
    if (days === this.#eventDays) return;
    this.#eventDays = days;
    Main.reloadActivity?.();
  }

  #runDailyResets(): void {
    Object.assign(PlayerInfo.timeData, { todyOpenTimes: 0, todyPlayTime: 0 });
    for (const reset of this.#tasks.newDay) {
      try {
        reset();
      } catch (error) {
        // Run the other resets, even if one throws.
        console.error('Could not reset a feature for the new day; the others go on.', error);
      }
    }
  }
}
