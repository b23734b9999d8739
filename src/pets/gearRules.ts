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

/** In the order of their items, from 4001 on. */
export const SLOTS: readonly GearSlot[] = ['xl', 'head', 'shou'];

/** Bracelets that help against ordinary monsters have a rarity below zero. */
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

/** What is told of a piece, in the colour of its quality. */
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

const piecesOf = (slot: GearSlot): PetEquip[] =>
  getBagItemById('equips', (ITEM.collar + SLOTS.indexOf(slot)) as PetEquipId);

/** Pieces that aren't worn, of all slots: they share their room. */
export const gearCount = (): number => SLOTS.reduce((sum, slot) => sum + piecesOf(slot).length, 0);

/** The rarest first; of equals, the one with a set. */
export const gearFor = (slot: GearSlot): PetEquip[] =>
  piecesOf(slot).sort((a, b) => rarity(b) - rarity(a) || Number(Boolean(b.tz)) - Number(Boolean(a.tz)));

/** The pet wears something else: it and its set act at once, on the cannons too. */
export function refreshGear(): void {
  refreshEquipBuff();
  refreshEquipSkill();
  boxsMap.updateStoneOrResearchBuff();
}

/** What was worn goes back into the bag, however full that is. */
export function wearGear(slot: GearSlot, piece: PetEquip): void {
  const { equip } = PlayerInfo.userData.pet;
  const worn = equip[slot];
  if (!deleteEquip(piece)) return;
  if (worn) PlayerInfo.userData.bag.equips.push(worn);
  equip[slot] = piece;
  refreshGear();
}

export interface GearFilter {
  slots: readonly GearSlot[];
  /** 0 to 2. */
  qualities: readonly number[];
  /** Pieces of sets go too. */
  sets: boolean;
}

export const filterGear = ({ slots, qualities, sets }: GearFilter): PetEquip[] =>
  slots.flatMap(piecesOf).filter(({ n, tz }) => qualities.includes(getEquipType(n)) && (sets || !tz));

/** Turns pieces of the bag into gold. */
export function recycleGear(pieces: readonly PetEquip[]): void {
  getEquipHuiShouMoney(pieces.filter(deleteEquip));
}
