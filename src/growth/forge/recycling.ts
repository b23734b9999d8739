import type { ListedPiece } from '../../contracts/battlePage.ts';
import { addBagItemById } from '../../core/bag.ts';
import { isGod, isStar, starDetail } from '../../core/cannonKinds.ts';
import { increment } from '../../core/counters.ts';
import { equipStrToList } from '../../core/crystals.ts';
import { decodeNum, ONE } from '../../core/encoding.ts';
import type { GridRecord } from '../../core/records.ts';
import { hasVipFeature } from '../../core/vip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { PlayerInfo } from '../../singletons.ts';
import { listOf, starsOf } from './forgePieces.ts';

/** Fragments for a cannon with one star. */
const FRAGMENTS = 10;
/** Stars that unlock the talent of a cannon. */
const TALENT_STARS = 5;

/** Returns how much a cannon counts, also for the recycling event. Each star doubles it. */
const weightOf = (record: GridRecord): number => 2 ** (starsOf(record) - 1);

export const fragmentsFor = (record: GridRecord): number =>
  FRAGMENTS * weightOf(record) * (hasVipFeature('doubleFragments') ? 2 : 1);

/** Returns whether the player has invested levels or talent in the cannon. Recycling doesn't refund them. */
export function isUpgraded(record: GridRecord): boolean {
  const { l, tf } = starDetail(record.d)!;
  return l !== ONE || (starsOf(record) >= TALENT_STARS && decodeNum(tf) > 0.1);
}

/** The cannons that batch recycling takes. */
export interface BatchFilter {
  stars: ReadonlySet<number>;
  /** 1 light, 2 shadow. */
  types: ReadonlySet<1 | 2>;
}

/**
 * Returns the matching star cannons in the merge grid. Upgraded cannons, gods and demons are left out. Cannons with
 * crystals are included, because crystals are returned.
 */
export function cannonsMatching({ stars, types }: BatchFilter): ListedPiece[] {
  const matches = (record: GridRecord): boolean => {
    if (!record.d || !isStar(record.lv) || isGod(record.lv)) return false;
    const { l, tf, dz } = starDetail(record.d)!;
    return l === ONE && tf === undefined && dz === undefined && stars.has(starsOf(record));
  };
  return [...types].flatMap((type) =>
    listOf({ type })
      .filter(matches)
      .map((record) => ({ type, record })),
  );
}

/** The result of recycling. `crystals` tells whether equipped crystals were returned to the bag. */
interface RecyclingResult {
  fragments: number;
  crystals: boolean;
}

/** Turns cannons into fragments. Skips cannons that the player no longer has. */
export function recycle(pieces: readonly ListedPiece[]): RecyclingResult {
  const { userData } = PlayerInfo;
  const result: RecyclingResult = { fragments: 0, crystals: false };
  for (const piece of pieces) {
    const { record } = piece;
    const list = listOf(piece);
    const index = list.indexOf(record);
    if (index < 0) continue;
    list.splice(index, 1);
    for (const { id, lv } of equipStrToList(starDetail(record.d)!.eq)) {
      addBagItemById('equips', id, 1, `a${lv}`);
      result.crystals = true;
    }
    increment(userData.activity.huiShou, 1, weightOf(record));
    result.fragments += fragmentsFor(record);
  }
  if (result.fragments === 0) return result;
  addBagItemById('items', ITEM.fragment, result.fragments);
  PlayerInfo.saveUserData('boxData');
  return result;
}
