import { hasPackRedDot } from '../core/giftPacks.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { hasClaimableLevel } from './pass/levels.ts';
import { hasClaimableQuest } from './pass/quests.ts';

/* Red dots on the buttons that open these windows. Kept in a file of their own, because the windows are lazy-loaded. */

/**
 * Returns whether there is a new gift pack, or in the video edition, whether today's free tickets are still available.
 */
export const hasLuckyRedDot = (): boolean =>
  Global.payGame ? hasPackRedDot('ticketPack') : !PlayerInfo.userData.todyZhanbuTicket;

export const hasPassRedDot = (): boolean => hasClaimableLevel() || hasClaimableQuest() || hasPackRedDot('passPack');
