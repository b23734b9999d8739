import { getBagItemById, type PetEquipId } from '../core/bag.ts';
import {
  deleteEquip,
  getEquipHuiShouMoney,
  getEquipType,
  refreshEquipBuff,
  refreshEquipSkill,
} from '../core/petEquipment.ts';
import type { PetEquip, PetRecord } from '../core/records.ts';
import { ITEM } from '../data/itemIds.ts';
import { itemConfig } from '../data/items.ts';
import { gearSets } from '../data/pets.ts';
import { talouColor2 } from '../data/towers.ts';
import { boxsMap, PlayerInfo } from '../singletons.ts';
import type { GearLook } from './gearCell.ts';

export type GearSlot = keyof PetRecord['equip'];

/** Slots in the order of their item ids, starting with 4001: collar, helmet, bracelet. */
export const SLOTS: readonly GearSlot[] = ['xl', 'head', 'shou'];

/** Returns the rarity from 1 to 100. The save stores it as a negative value for bracelets against ordinary monsters. */
const rarity = ({ n }: PetEquip): number => Math.round(100 * Math.abs(Number(n)));

export const gearLook = (piece: PetEquip): GearLook => ({
  id: Number(piece.id),
  quality: getEquipType(piece.n),
  set: piece.tz || undefined,
  setName: gearSets[piece.tz ?? 0]?.name,
  rarity: rarity(piece),
});

function effectOf(piece: PetEquip): string {
  const value = rarity(piece);
  switch (SLOTS[Number(piece.id) - ITEM.collar]) {
    case 'xl':
      return `暴击率+${Math.floor(0.5 * value)}%，暴伤+${20 * value}%`;
    case 'head':
      return `攻击间隔降低${Math.floor((340 * value) / 100) / 100}秒`;
    default:
      return `攻击${Number(piece.n) > 0 ? 'boss' : '小怪'}时伤害+${2 * value}%`;
  }
}

/** Returns the texts about a piece, and the colour of its quality. */
export function gearTexts(piece: PetEquip) {
  const set = gearSets[piece.tz ?? 0];
  return {
    name: itemConfig[piece.id].name,
    rarity: `稀有度：${rarity(piece)}`,
    effect: effectOf(piece),
    set: set ? `套装技能：${set.name}` : '',
    colour: talouColor2[getEquipType(piece.n) + 1],
  };
}

const piecesFor = (slot: GearSlot): PetEquip[] =>
  getBagItemById('equips', (ITEM.collar + SLOTS.indexOf(slot)) as PetEquipId);

/** Returns the number of pieces in the bag. All slots share the same limit. */
export const gearCount = (): number => SLOTS.reduce((sum, slot) => sum + piecesFor(slot).length, 0);

/** Returns the pieces for a slot, rarest first. Among equally rare pieces, those of a set come first. */
export const sortedGear = (slot: GearSlot): PetEquip[] =>
  piecesFor(slot).sort((a, b) => rarity(b) - rarity(a) || Number(Boolean(b.tz)) - Number(Boolean(a.tz)));

/** Recalculates the equipment bonuses and applies them to the pet and the cannons. */
export function refreshGear(): void {
  refreshEquipBuff();
  refreshEquipSkill();
  boxsMap.updateStoneOrResearchBuff();
}

/** Equips a piece. The previous one returns to the bag, even if the bag is full. */
export function equipGear(slot: GearSlot, piece: PetEquip): void {
  const { equip } = PlayerInfo.userData.pet;
  const previous = equip[slot];
  if (!deleteEquip(piece)) return;
  if (previous) PlayerInfo.userData.bag.equips.push(previous);
  equip[slot] = piece;
  refreshGear();
}

interface GearFilter {
  slots: readonly GearSlot[];
  /** Qualities from 0 to 2. */
  qualities: readonly number[];
  /** Whether to include pieces that belong to a set. */
  sets: boolean;
}

export const filterGear = ({ slots, qualities, sets }: GearFilter): PetEquip[] =>
  slots.flatMap(piecesFor).filter(({ n, tz }) => qualities.includes(getEquipType(n)) && (sets || !tz));

/** Sells pieces from the bag for gold. */
export function recycleGear(pieces: readonly PetEquip[]): void {
  getEquipHuiShouMoney(pieces.filter(deleteEquip));
}
