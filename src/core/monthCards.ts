import type { TimeLeft } from '../contracts/global.ts';
import { itemConfig } from '../data/items.ts';
import { monthCards } from '../data/monthCards.ts';
import { Global, Net, PlayerInfo } from '../singletons.ts';
import { addBagItemById, held, useBagItemById } from './bag.ts';
import { dayAhead } from './earlier.ts';
import { now } from './now.ts';
import { getLastTime } from './time.ts';
import { pageTip } from './tip.ts';

const MONTH = 30 * 24 * 3600 * 1000;

const timeLeft = (start: number): number => Math.max(0, start + MONTH - now());

const DAY = 24 * 3600 * 1000;

/** A card that was bought while the clock was wrong runs from the right day on, once that is known. */
function setRight(card: 0 | 1): void {
  const { yk } = PlayerInfo.userData;
  const bought = yk.bought?.[card];
  if (!bought) return;
  const { at, later = 0 } = bought;
  const present = now();
  const wasBehind = later > 0 && present >= later && present < later + 7 * DAY;
  if (wasBehind) yk.start[card] += later - at;
  else if (present < at && !dayAhead()) yk.start[card] -= at - present;
  // It waits as long as the clock stands still or has gone back.
  else if (present < at + DAY) return;
  // If it is only ahead again, that is put right in its turn.
  if (wasBehind) yk.bought![card] = { at: later };
  else delete yk.bought![card];
  PlayerInfo.saveUserData('userData');
}

/** Every second: keeps the flags of the cards, and ends what has run out. A clock that was wrong ends nothing for good. */
export function checkYueka(): void {
  const { yk } = PlayerInfo.userData;
  for (const [card, { flag, item }] of monthCards.entries()) {
    setRight(card as 0 | 1);
    const runs = timeLeft(yk.start[card]) > 0;
    Global[flag] = runs;
    if (runs === (yk.have[card] === 1)) continue;
    yk.have[card] = runs ? 1 : 0;
    PlayerInfo.saveUserData('userData');
    if (runs) {
      if (held(item) === 0) addBagItemById('items', item);
      continue;
    }
    useBagItemById('items', item, Number.MAX_SAFE_INTEGER);
    const { name } = itemConfig[item];
    pageTip(`您的${name}已过期`, 2);
    Net.errorReport('yuekaPassed', { name, start: yk.start[card], now: now() });
  }
}

/** For a month from now on. One that runs already runs for a month more. */
export function startMonthCard(card: 0 | 1): void {
  const { yk } = PlayerInfo.userData;
  if (timeLeft(yk.start[card]) > 0) yk.start[card] += MONTH;
  else [yk.have[card], yk.start[card], yk.todyGet[card]] = [1, now(), 0];
  yk.bought = { ...yk.bought, [card]: { at: now(), later: dayAhead() } };
  PlayerInfo.saveUserData('userData');
  checkYueka();
}

export function yuekaLastTime(card: 0 | 1): 0 | TimeLeft {
  const { yk } = PlayerInfo.userData;
  return yk.have[card] ? getLastTime(timeLeft(yk.start[card]) / 1000) : 0;
}
