import type { GiftPack } from '../contracts/store.ts';
import { giftPacks } from '../data/giftPacks.ts';
import { ITEM } from '../data/itemIds.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { itemCount } from './bag.ts';
import { now } from './now.ts';

const HOUR = 3_600_000;

/**
 * Returns whether the player needs a pack. The battle pass pack is only for players who own nothing of its contents.
 */
function isWanted(pack: GiftPack): boolean {
  if (pack !== 'passPack') return true;
  const { zhanling, yk } = PlayerInfo.userData;
  return zhanling.jinJie !== 1 && !yk.have.some(Boolean) && itemCount(ITEM.passCard) === 0;
}

/** Returns the whole seconds until the offer of a pack ends, or 0 if there is no offer. */
export function packSecondsLeft(pack: GiftPack): number {
  const end = PlayerInfo.userData[giftPacks[pack].ends];
  if (!end || !Global.payGame || Global.cantPay || !isWanted(pack)) return 0;
  return Math.max(0, Math.floor((end - now()) / 1000));
}

/** Starts the offer of a pack. An offer that is already running isn't extended. */
export function offerPack(pack: GiftPack): void {
  const { userData } = PlayerInfo;
  const { ends, hours, once } = giftPacks[pack];
  if (!Global.payGame || Global.cantPay || packSecondsLeft(pack) > 0 || (once && userData[ends] !== undefined)) return;
  userData[ends] = now() + hours * HOUR;
  PlayerInfo.saveUserData('userData');
}

/** Returns whether there is an offer in a feature that the player hasn't visited since. Its button shows a red dot. */
export const hasPackRedDot = (pack: GiftPack): boolean =>
  packSecondsLeft(pack) > 0 && !Global.seenPacks?.includes(pack);

/** Stores that the player has visited the feature that offers a pack. */
export function markPackSeen(pack: GiftPack): void {
  // With test values, every visit starts the offer.
  if (Global.test && giftPacks[pack].offeredOnVisit) offerPack(pack);
  Global.seenPacks = [...(Global.seenPacks ?? []), pack];
}
