import { getNormalTime, hasLostDate, isFarAhead } from '../../core/clock/days.ts';
import { newSeason } from '../../core/defaults.ts';
import { isOpen } from '../../core/features.ts';
import { now } from '../../core/now.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import { claimAll } from './levels.ts';

/** Only at the start of the game: whoever plays on over the last midnight still takes his rewards himself. */
export function renewSeason(): void {
  const { userData } = PlayerInfo;
  const { zhanling } = userData;
  const present = now();
  if (hasLostDate(present)) return;
  const fresh = newSeason(present, zhanling.index + 1);
  if (isFarAhead(getNormalTime(present), Date.parse(zhanling.start))) {
    // Begun under a wrong clock: it keeps what was reached in it.
    const { season, start, end } = fresh;
    Object.assign(zhanling, { season, start, end });
  } else if (!(present <= Date.parse(zhanling.end))) {
    const left = isOpen('battlePass') ? claimAll() : [];
    userData.zhanling = fresh;
    if (left.length > 0) Main.open({ name: 'getGiftItem', turn: 'last' }, left, { note: '上赛季没来得及领取的奖励' });
  }
  PlayerInfo.saveUserData('userData');
}
