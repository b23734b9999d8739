import { type Cost, spend } from '../core/costs.ts';
import { now } from '../core/now.ts';
import type { SkinKind } from '../core/records.ts';
import { ITEM } from '../data/itemIds.ts';
import { PER_POINT, SKINS, WINTER_SALE } from '../data/skins.ts';
import { Global, PlayerInfo } from '../singletons.ts';

export const ownsSkin = (kind: SkinKind, skin: number): boolean =>
  skin === 0 || PlayerInfo.userData.pf[kind].have.includes(skin);

export const ownedSkins = (kind: SkinKind): number[] =>
  SKINS[kind].map((_, skin) => skin).filter((skin) => ownsSkin(kind, skin));

export const isHalfPrice = (skin: number): boolean =>
  skin === WINTER_SALE.skin && now() < WINTER_SALE.until && (Global.test || now() >= WINTER_SALE.from);

export function skinPrice(kind: SkinKind, skin: number): Exclude<Cost, { kind: 'gold' }> {
  const { price, points } = SKINS[kind][skin];
  const num = isHalfPrice(skin) ? Math.round(price / 2) : price;
  if (!points) return { kind: 'diamond', num };
  return Global.payGame ? { kind: 'item', id: ITEM.points, num } : { kind: 'diamond', num: num * PER_POINT };
}

/** Returns the VIP level that the player still needs for a skin, or 0 if there is no such condition. */
export function missingVip(kind: SkinKind, skin: number): number {
  const { vip = 0 } = SKINS[kind][skin];
  return Global.payGame && !ownsSkin(kind, skin) && PlayerInfo.userData.vip.lv < vip ? vip : 0;
}

/**
 * Changes to a skin, and buys it first if necessary. `worn` means that the skin is already in use, `unaffordable` that
 * the player can't pay, and `reserved` that their VIP level is too low.
 */
export function wearSkin(kind: SkinKind, skin: number): 'bought' | 'changed' | 'worn' | 'unaffordable' | 'reserved' {
  const record = PlayerInfo.userData.pf[kind];
  const owned = ownsSkin(kind, skin);
  if (owned && record.use === skin) return 'worn';
  if (missingVip(kind, skin)) return 'reserved';
  if (!owned) {
    if (!spend(skinPrice(kind, skin))) return 'unaffordable';
    record.have.push(skin);
  }
  record.use = skin;
  PlayerInfo.saveUserData('userData');
  return owned ? 'changed' : 'bought';
}
