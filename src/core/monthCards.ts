import type { TimeLeft } from '../contracts/global.ts';
import { itemConfig } from '../data/items.ts';
import { monthCards } from '../data/monthCards.ts';
import { Global, Net, PlayerInfo } from '../singletons.ts';
import { addBagItemById, itemCount, useBagItemById } from './bag.ts';
import { hasLostDate } from './clock/days.ts';
import { getLastTime } from './durations.ts';
import { now } from './now.ts';
import { pageTip } from './tip.ts';

const MONTH = 30 * 24 * 3600 * 1000;

const timeLeft = (start: number): number => Math.max(0, start + MONTH - now());

function isRunning(card: number): boolean {
  const { have, start } = PlayerInfo.userData.yk;
  // While the device has lost its date, no card begins or ends.
  return hasLostDate(now()) ? have[card] === 1 : timeLeft(start[card]) > 0;
}

/** Called every second: updates the flags of the month cards and ends a card that has run out. */
export function checkYueka(): void {
  const { yk } = PlayerInfo.userData;
  for (const [card, { flag, item }] of monthCards.entries()) {
    // The card was bought while the device had lost its date: the month begins now.
    if (yk.have[card] && hasLostDate(yk.start[card])) yk.start[card] = now();
    const runs = isRunning(card);
    Global[flag] = runs;
    if (runs === (yk.have[card] === 1)) continue;
    yk.have[card] = runs ? 1 : 0;
    PlayerInfo.saveUserData('userData');
    if (runs) {
      if (itemCount(item) === 0) addBagItemById('items', item);
      continue;
    }
    useBagItemById('items', item, Number.MAX_SAFE_INTEGER);
    const { name } = itemConfig[item];
    pageTip(`您的${name}已过期`, { timeScale: 2 });
    Net.errorReport('yuekaPassed', { name, start: yk.start[card], now: now() });
  }
}

/** Starts a month card. A card that is still running gets a month more: its start moves into the future. */
export function startMonthCard(card: 0 | 1): void {
  const { yk } = PlayerInfo.userData;
  if (isRunning(card)) yk.start[card] += MONTH;
  else [yk.have[card], yk.start[card], yk.todyGet[card]] = [1, now(), 0];
  PlayerInfo.saveUserData('userData');
  checkYueka();
}

export function yuekaLastTime(card: 0 | 1): 0 | TimeLeft {
  const { yk } = PlayerInfo.userData;
  return yk.have[card] ? getLastTime(timeLeft(yk.start[card]) / 1000) : 0;
}
