import { addBagItemById, itemCount, useBagItemById } from '../../core/bag.ts';
import { getPaoFQByStr } from '../../core/crystals.ts';
import type { StarCannonRecord } from '../../core/records.ts';
import { ITEM } from '../../data/itemIds.ts';
import { refuse } from '../refuse.ts';
import { requireCannon, saveCannon } from './starCannons.ts';

export const MAX_ORB_LEVEL = 12;
/** Orb kinds below this number are light, the others shadow. */
const FIRST_SHADOW = 6;

export const isLightOrb = (kind: number): boolean => kind < FIRST_SHADOW;

export const orbOf = ({ fq }: StarCannonRecord) => getPaoFQByStr(fq) ?? undefined;

export const orbPicture = (kind: number): string => `hall/orb-${isLightOrb(kind) ? 'light' : 'dark'}`;

export const heldBooks = (kind: number): number => itemCount(ITEM.book, `a${kind}`);

/** Returns the price of the next orb level in books. It equals that level; an orb of another kind starts at level 1. */
export function booksFor(detail: StarCannonRecord, kind: number): number {
  const orb = orbOf(detail);
  return orb?.id === kind ? orb.lv + 1 : 1;
}

/** Removes the orb and returns all books that were spent on it. Returns false if there was no orb. */
export function refundOrb(detail: StarCannonRecord): boolean {
  const orb = orbOf(detail);
  delete detail.fq;
  if (!orb?.lv) return false;
  addBagItemById('equips', ITEM.book, (orb.lv * (orb.lv + 1)) / 2, `a${orb.id}`);
  return true;
}

/** Learns, upgrades or replaces the orb. Returns the Chinese word for what has happened, or false if it failed. */
export function useBooks(detail: StarCannonRecord, kind: number): string | false {
  if (!requireCannon(detail)) return false;
  const orb = orbOf(detail);
  const isSameKind = orb?.id === kind;
  if (isSameKind && orb.lv >= MAX_ORB_LEVEL) return refuse('法球已满级');
  const cost = booksFor(detail, kind);
  if (heldBooks(kind) < cost) return refuse('残卷不足');
  useBagItemById('equips', ITEM.book, cost, `a${kind}`);
  if (!isSameKind) refundOrb(detail);
  // The price equals the new level.
  detail.fq = `${kind}_${cost}`;
  saveCannon(detail);
  if (isSameKind) return '升级';
  return orb ? '替换' : '学习';
}

export function resetOrb(detail: StarCannonRecord): boolean {
  if (!requireCannon(detail) || !refundOrb(detail)) return false;
  saveCannon(detail);
  return true;
}
