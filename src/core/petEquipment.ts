import { ITEM, SET } from '../data/itemIds.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { isHard } from './accountOdds.ts';
import { addBagItemById } from './bag.ts';
import { random } from './chance.ts';
import { getStoreMoneyBaseNum, moneyChange } from './economy.ts';
import { NumMath } from './numMath.ts';
import type { PetEquip } from './records.ts';
import { tip } from './tip.ts';

/** Chance that a piece belongs to a set, and chance that the miner set, which should be rarer, is drawn again. */
const ODDS = { set: 0.1, again: 0.4 };
const HARD_ODDS = { set: 0.04, again: 0.95 };

const drawSet = (): number => Math.floor(Object.keys(SET).length * random() + 1);

/** Creates a random piece of pet equipment, found on a pet's travels, and puts it into the bag. */
export function createEquip(): PetEquip {
  const piece: PetEquip = {
    id: ITEM.collar + Math.floor(3 * random()),
    n: Math.max(0.01, Math.round(100 * (random() + 0.001)) / 100),
  };
  if (piece.id === ITEM.bracelet && random() >= 0.5) piece.n = -piece.n;
  const odds = isHard() ? HARD_ODDS : ODDS;
  if (random() < odds.set) {
    piece.tz = drawSet();
    if (piece.tz === SET.miner && random() < odds.again) piece.tz = drawSet();
  }
  addBagItemById('equips', piece.id, 1, piece);
  return piece;
}

/** Returns the rarity without its sign. An unreadable one counts as 0. */
const rarity = (n: PetEquip['n']): number => Math.abs(Number(n)) || 0;

/** Returns the quality of a piece: 0 is the lowest, 2 the highest. */
export function getEquipType(n: PetEquip['n']): 0 | 1 | 2 {
  if (rarity(n) <= 0.6) return 0;
  return rarity(n) <= 0.85 ? 1 : 2;
}

export function deleteEquip(piece: PetEquip): boolean {
  const equips = PlayerInfo.userData.bag.equips;
  const at = equips.indexOf(piece);
  if (at < 0) return false;
  equips.splice(at, 1);
  PlayerInfo.saveUserData('userData');
  return true;
}

/** Pays the gold for recycled pieces. */
export function getEquipHuiShouMoney(pieces: PetEquip['n'] | readonly PetEquip[]): void {
  const sum = typeof pieces === 'object' ? pieces.reduce((all, { n }) => all + rarity(n), 0) : rarity(pieces);
  if (!(sum > 0)) return;
  const gold = NumMath.multi(getStoreMoneyBaseNum(), 50 * sum);
  moneyChange(gold, true);
  tip(`回收获得金币${NumMath.numToString(gold)}`, { timeScale: 1.5 });
}

export function refreshEquipBuff(): void {
  const { xl, head, shou } = PlayerInfo.userData.pet.equip;
  const collar = Number(xl?.n ?? 0);
  const bracelet = Number(shou?.n ?? 0);
  Object.assign(Global.euipBuff, {
    // Calculate in whole hundredths to avoid a floating-point error: 340 * 0.35 is slightly less than 119.
    petInterval: Math.floor((340 * Math.round(100 * Number(head?.n ?? 0))) / 100) / 100,
    petCritRate: 0.5 * collar,
    petCritical: 20 * collar,
    petBossDamage: 2 * Math.max(0, bracelet),
    petBingDamage: 2 * Math.max(0, -bracelet),
  });
}

/** Activates the set bonus if all three worn pieces belong to the same set. */
export function refreshEquipSkill(): void {
  const { xl, head, shou } = PlayerInfo.userData.pet.equip;
  const set = xl?.tz ?? 0;
  Global.tzSkill = head?.tz === set && shou?.tz === set ? set : 0;
  const light = Global.tzSkill === SET.light;
  Global.youliMaxTime = light ? 60 : 120;
  Global.youliLessTime = light ? 2.5 : 5;
  Global.youliCost = light ? 2.5 : 5;
}
