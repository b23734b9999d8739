import { isGod } from '../../core/cannonKinds.ts';
import { NOT_ENOUGH, spend } from '../../core/costs.ts';
import { decodeNum, encodeNum } from '../../core/encoding.ts';
import type { StarCannonRecord } from '../../core/records.ts';
import { ITEM } from '../../data/itemIds.ts';
import { refuse } from '../refuse.ts';
import { requireCannon, saveCannon } from './starCannons.ts';

export const MAX_TALENT = 10;
export const PEDESTAL_PRICE = 100;

/** Returns the talent level, from 1 to 10. The record stores a tenth of it. */
export const talentOf = ({ tf }: StarCannonRecord): number => Math.max(1, Math.round(10 * decodeNum(tf)));

/** Returns the price of the next talent level in gem shards; 0 at the maximum level. */
export const gemsFor = (lv: number, talent: number): number =>
  talent < MAX_TALENT ? (isGod(lv) ? 100 : 50) * talent : 0;

export function upgradeTalent(detail: StarCannonRecord): boolean {
  const cannon = requireCannon(detail);
  if (!cannon) return false;
  const talent = talentOf(detail);
  if (talent >= MAX_TALENT) return refuse('天赋等级已达版本上限');
  if (!spend({ kind: 'item', id: ITEM.gemShard, num: gemsFor(cannon.lv, talent) }))
    return refuse('宝石碎片不足，可前往神秘商店购买');
  detail.tf = encodeNum((talent + 1) / 10);
  saveCannon(detail);
  return true;
}

/** Changes or removes the pedestal. Every change costs diamonds, even to an earlier pedestal; removing it is free. */
export function choosePedestal(detail: StarCannonRecord, pedestal: number | undefined): boolean {
  if (!requireCannon(detail)) return false;
  if (pedestal === detail.dz) return refuse('底座并未改变');
  if (pedestal !== undefined && !spend({ kind: 'diamond', num: PEDESTAL_PRICE })) return refuse(NOT_ENOUGH.diamond);
  if (pedestal === undefined) delete detail.dz;
  else detail.dz = pedestal;
  saveCannon(detail);
  return true;
}
