import { packCalls } from '../core/giftPacks.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { levelsWait } from './pass/levels.ts';
import { questsWait } from './pass/quests.ts';

/** What waits behind the doors of these rooms, told before their windows are there. */

export const luckyCalls = (): boolean =>
  Global.payGame ? packCalls('ticketPack') : !PlayerInfo.userData.todyZhanbuTicket;

export const passCalls = (): boolean => levelsWait() || questsWait() || packCalls('passPack');
