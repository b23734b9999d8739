import { increment } from '../core/counters.ts';
import { type Gain, grant } from '../core/gains.ts';
import { addQuestNum } from '../core/quests.ts';
import { signInGifts } from '../data/signIn.ts';
import { PlayerInfo } from '../singletons.ts';
import { countClaimed } from './quests/questRules.ts';

/** Returns the rewards of the player's current calendar. The amounts of gold grow with the stage. */
export function signGains(): readonly Gain[] {
  return signInGifts[PlayerInfo.userData.signFirstRound ? 'week' : 'month'];
}

/** Signs the next day of the calendar, once a day, and grants its reward at once. Missed days aren't skipped. */
export function claimSign(): readonly Gain[] {
  const { userData } = PlayerInfo;
  const gain = signGains()[userData.signDay];
  if (userData.todySigned || !gain) return [];
  userData.todySigned = true;
  userData.signDay++;
  increment(userData.achievement, 'sign');
  addQuestNum('sign');
  countClaimed();
  return grant([gain]);
}
