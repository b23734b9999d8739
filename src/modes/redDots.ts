import { hasPackRedDot } from '../core/giftPacks.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { levelsWait } from './pass/levels.ts';
import { questsWait } from './pass/quests.ts';

/* Whether the buttons of these features need a red dot. Kept apart from the windows, which are lazy-loaded. */

/** Lucky house: a new gift pack in the pay edition, otherwise the free tickets of the day. */
export const hasLuckyRedDot = (): boolean =>
  Global.payGame ? hasPackRedDot('ticketPack') : !PlayerInfo.userData.todyZhanbuTicket;

export const hasPassRedDot = (): boolean => levelsWait() || questsWait() || hasPackRedDot('passPack');
