import { isPetEquip } from '../../core/bag.ts';
import type { SkinKind } from '../../core/records.ts';
import { fill, isRecord } from '../../core/shape.ts';
import { gearSets } from '../../data/pets.ts';
import { SKINS } from '../../data/skins.ts';
import type { Step } from './step.ts';

/** Repairs a piece of pet equipment: unreadable values become 0. Returns false if it is something else. */
function repairGear(piece: unknown): boolean {
  if (!isRecord(piece) || !isPetEquip(Number(piece.id))) return false;
  fill(piece, { id: 0, n: 0, tz: 0 });
  if (!gearSets[piece.tz as number]) delete piece.tz;
  return true;
}

/** Removes damaged entries, because a single one would break every window that lists it. */
export const belongings: Step = ({ userData: { bag, pet, pf } }) => {
  for (const kind of Object.keys(SKINS) as SkinKind[]) if (!SKINS[kind][pf[kind].use]) pf[kind].use = 0;
  bag.items = bag.items.filter(isRecord);
  bag.boxs = bag.boxs.filter(isRecord);
  bag.equips = bag.equips.filter(isRecord);
  bag.equips.forEach(repairGear);
  for (const equip of [pet.equip, pet.tempPet?.equip]) {
    if (!isRecord(equip)) continue;
    for (const slot of ['xl', 'head', 'shou'] as const) if (!repairGear(equip[slot])) delete equip[slot];
  }
};
