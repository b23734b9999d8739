import { newSeason } from '../../core/defaults.ts';
import { isOpen } from '../../core/features.ts';
import { now } from '../../core/now.ts';
import { periodState } from '../../core/period.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import { claimAll } from './levels.ts';

/**
 * Begins the next season of the battle pass if the last one is over, and grants the unclaimed rewards. Called only when
 * the game starts, so players who play past the end of a season can still claim their rewards themselves.
 */
export function renewSeason(): void {
  const { userData } = PlayerInfo;
  const { zhanling } = userData;
  const state = periodState({ start: Date.parse(zhanling.start), end: Date.parse(zhanling.end) });
  if (state === 'valid') return;
  const next = newSeason(now(), zhanling.index + 1);
  if (state === 'misdated') {
    const { season, start, end } = next;
    Object.assign(zhanling, { season, start, end });
    PlayerInfo.saveUserData('userData');
    return;
  }
  const unclaimed = isOpen('battlePass') ? claimAll() : [];
  userData.zhanling = next;
  PlayerInfo.saveUserData('userData');
  if (unclaimed.length > 0) {
    Main.open({ name: 'getGiftItem', turn: 'last' }, unclaimed, { note: '上赛季没来得及领取的奖励' });
  }
}
