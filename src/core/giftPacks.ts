import type { GiftPack } from '../contracts/store.ts';
import { giftPacks } from '../data/giftPacks.ts';
import { ITEM } from '../data/itemIds.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { held } from './bag.ts';
import { now } from './now.ts';

const HOUR = 3_600_000;

/** The pack of the battle pass is for those who have nothing of what is in it. */
function isWanted(pack: GiftPack): boolean {
  if (pack !== 'passPack') return true;
  const { zhanling, yk } = PlayerInfo.userData;
  return zhanling.jinJie !== 1 && !yk.have.some(Boolean) && held(ITEM.passCard) === 0;
}

/** Whole seconds for which a pack is still offered. */
export function packLeft(pack: GiftPack): number {
  const end = PlayerInfo.userData[giftPacks[pack].ends];
  if (!end || !Global.payGame || Global.cantPay || !isWanted(pack)) return 0;
  return Math.max(0, Math.floor((end - now()) / 1000));
}

/** Offers a pack from now on; a running offer goes on as it is. */
export function offerPack(pack: GiftPack): void {
  const { userData } = PlayerInfo;
  const { ends, hours, once } = giftPacks[pack];
  if (!Global.payGame || Global.cantPay || packLeft(pack) > 0 || (once && userData[ends] !== undefined)) return;
  userData[ends] = now() + hours * HOUR;
  PlayerInfo.saveUserData('userData');
}

/** The door to an offer calls until the player has come in. */
export const packCalls = (pack: GiftPack): boolean => packLeft(pack) > 0 && !Global.seenPacks?.includes(pack);

export function seePack(pack: GiftPack): void {
  // Test values bring it at each visit.
  if (Global.test && giftPacks[pack].greets) offerPack(pack);
  Global.seenPacks = [...(Global.seenPacks ?? []), pack];
}
