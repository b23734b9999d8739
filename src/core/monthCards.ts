import type { TimeLeft } from '../contracts/global.ts';
import { ITEM } from '../data/itemIds.ts';
import { Global, Net, PlayerInfo } from '../singletons.ts';
import { addBagItemById, held, useBagItemById } from './bag.ts';
import { dayAhead } from './earlier.ts';
import { now } from './now.ts';
import { getLastTime } from './time.ts';
import { pageTip } from './tip.ts';

const MONTH = 30 * 24 * 3600 * 1000;

const CARDS = [
  { flag: 'yk0', item: ITEM.monthCard, name: '月卡' },
  { flag: 'yk1', item: ITEM.superMonthCard, name: '超级月卡' },
] as const;

const timeLeft = (start: number): number => Math.max(0, start + MONTH - now());

/** So soon a clock is put right that was behind: a later day was never meant. */
const SOON = 7 * 24 * 3600 * 1000;

/** A card that was bought while the clock was behind begins once it is right. */
function beginLate(card: 0 | 1): void {
  const { yk } = PlayerInfo.userData;
  const from = yk.from?.[card];
  const late = now() - from!;
  if (!from || (late < 0 && dayAhead())) return;
  if (late >= 0 && late < SOON) yk.start[card] = Math.max(yk.start[card], from);
  delete yk.from![card];
}

/** Every second: keeps the flags of the cards, and ends what has run out. A clock that was wrong ends nothing for good. */
export function checkYueka(): void {
  const { yk } = PlayerInfo.userData;
  for (const [card, { flag, item, name }] of CARDS.entries()) {
    beginLate(card as 0 | 1);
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
    pageTip(`您的${name}已过期`, 2);
    Net.errorReport('yuekaPassed', { name, start: yk.start[card], now: now() });
  }
}

/** For a month from now on. One that runs already runs for a month more. */
export function startMonthCard(card: 0 | 1): void {
  const { yk } = PlayerInfo.userData;
  if (timeLeft(yk.start[card]) > 0) yk.start[card] += MONTH;
  else [yk.have[card], yk.start[card], yk.todyGet[card]] = [1, now(), 0];
  const from = dayAhead();
  if (from) yk.from = { ...yk.from, [card]: from };
  PlayerInfo.saveUserData('userData');
  checkYueka();
}

export function yuekaLastTime(card: 0 | 1): 0 | TimeLeft {
  const { yk } = PlayerInfo.userData;
  return yk.have[card] ? getLastTime(timeLeft(yk.start[card]) / 1000) : 0;
}
