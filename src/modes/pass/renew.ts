import { daysLater, hasLostDate } from '../../core/clock/days.ts';
import { newSeason } from '../../core/defaults.ts';
import { renewed } from '../../core/earlier.ts';
import { isOpen } from '../../core/features.ts';
import type { Gain } from '../../core/gains.ts';
import { now } from '../../core/now.ts';
import type { SeasonRecord } from '../../core/records.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import { claimAll } from './levels.ts';

/** Only at the start of the game: whoever plays on over the last midnight still takes his rewards himself. */
export function renewSeason(): void {
  const { userData } = PlayerInfo;
  const { zhanling } = userData;
  if (hasLostDate(now())) return;
  let left: Gain[] = [];
  const next = renewed<SeasonRecord>(zhanling, {
    name: 'zhanling',
    waits: 30,
    dates({ start, end }) {
      const last = Date.parse(end);
      return { start: Date.parse(start) || daysLater(last, -30), end: last };
    },
    moved(it, { start }) {
      const { season, start: first, end } = newSeason(start);
      return { ...it, season, start: first, end };
    },
    fresh: () => newSeason(now(), zhanling.index + 1),
  });
  // The same one at another time isn't over.
  const isOver = next.geted !== zhanling.geted && Date.parse(zhanling.end) <= now();
  if (isOver && isOpen('battlePass')) left = claimAll();
  userData.zhanling = next;
  PlayerInfo.saveUserData('userData');
  if (left.length > 0) Main.open({ name: 'getGiftItem', turn: 'last' }, left, { note: '上赛季没来得及领取的奖励' });
}
