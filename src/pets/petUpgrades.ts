import { isHard } from '../core/accountOdds.ts';
import { pick, random } from '../core/chance.ts';
import { spend } from '../core/costs.ts';
import { increment } from '../core/counters.ts';
import { decodeNum, encodeNum, ONE, ZERO } from '../core/encoding.ts';
import { grant } from '../core/gains.ts';
import type { StoredPet } from '../core/records.ts';
import { conform } from '../core/shape.ts';
import { tip } from '../core/tip.ts';
import { ITEM } from '../data/itemIds.ts';
import { petKinds } from '../data/pets.ts';
import { boxsMap, Main, PlayerInfo } from '../singletons.ts';
import { showTipAbovePrice } from '../ui/podium.ts';
import { refreshGear } from './gearRules.ts';
import { petLevel } from './petRules.ts';
import { isTravelling } from './travelRules.ts';

/* Pet upgrades: food buys levels, pills change the pet's kind or its damage rate. */

const petOf = () => PlayerInfo.userData.pet;
const save = () => PlayerInfo.saveUserData('userData');

/** Gives the player two free breads on the first visit of the day. */
export function claimDailyBread(): void {
  const pet = petOf();
  if (pet.todyBread) return;
  pet.todyBread = true;
  grant([{ kind: 'item', id: ITEM.bread, num: 2 }]);
  showTipAbovePrice('已免费领取2个宠物面包', 2);
}

/* Levels */

export const MAX_LEVEL = 60;

/** Returns the satiety points that the next level costs. */
export const levelCost = (level: number): number => 200 + 100 * Math.max(0, level - 40);

/** Feeds one food item, which adds `gain` satiety points. Returns false if the player has none. */
export function feed(item: number, gain: number): boolean {
  if (!spend({ kind: 'item', id: item, num: 1 })) return false;
  increment(petOf(), 'exp', gain);
  return true;
}

export function levelUp(): boolean {
  const pet = petOf();
  const level = petLevel();
  const cost = levelCost(level);
  if (level >= MAX_LEVEL) {
    tip(`当前版本最高开放到${MAX_LEVEL}级`);
    return false;
  }
  if (decodeNum(pet.exp) < cost) {
    tip('当前饱食度未达到要求');
    return false;
  }
  increment(pet, 'exp', -cost);
  increment(pet, 'lv');
  save();
  return true;
}

/* Transformation into another kind */

/** Kinds that are drawn less often. `hardWeight` applies to new accounts on some channels. */
const RARE = { kinds: [2, 4], weight: 0.7, hardWeight: 0.1 };

/** Returns the weight of each kind for the next draw. The first kind and the current one are never drawn. */
function kindWeights(current: number): number[] {
  const rare = isHard() ? RARE.hardWeight : RARE.weight;
  return petKinds.map((_, kind) => {
    if (kind === 0 || kind === current) return 0;
    return RARE.kinds.includes(kind) ? rare : 1;
  });
}

/** Returns the chance of an advanced skill. Every known kind in the album increases it. */
export function advancedSkillChance(): number {
  const known = petKinds.filter((_, kind) => petOf().havePets.includes(kind)).length;
  return (10 + 3 * Math.max(0, known - 1)) / 100;
}

/**
 * Uses a golden pill to turn the pet into another kind. Returns whether that kind is new in the album, or undefined if
 * the player has no pill.
 */
export function transformPet(): boolean | undefined {
  if (!spend({ kind: 'item', id: ITEM.goldenPill, num: 1 })) return undefined;
  const pet = petOf();
  const kind = pick(kindWeights(pet.id));
  pet.highSkill = random() < advancedSkillChance();
  const isNew = !pet.havePets.includes(kind);
  if (isNew) pet.havePets.push(kind);
  pet.id = kind;
  save();
  Main.netSaveData(true);
  // Some kinds increase the damage or the range of cannons.
  boxsMap.updateStoneOrResearchBuff();
  return isNew;
}

/* Washing: pills change the damage rate */

/** Possible changes of the damage rate by one pill, in percent. */
const WASHES = [-1, 1, 2, 3];

/** Returns the chance of an increase, in percent. It depends on how many percent the pet has gained this way. */
function washSuccess(washed: number): number {
  if (washed < 50) return 100;
  return washed > 2000 ? 30 : 60;
}

/** Returns the weights of the possible changes. */
function washWeights(washed: number): number[] {
  const success = washSuccess(washed);
  return [100 - success, success / 3, success / 3, success / 3];
}

/** Uses pills. Returns the total change of the damage rate in percent, or undefined if the player has too few pills. */
export function wash(times: number): number | undefined {
  if (!spend({ kind: 'item', id: ITEM.washPill, num: times })) return undefined;
  const pet = petOf();
  const washed = Math.round(100 * decodeNum(pet.dp));
  const weights = washWeights(washed);
  let change = 0;
  for (let time = 0; time < times; time++) change += WASHES[pick(weights)];
  pet.dp = encodeNum((washed + change) / 100);
  save();
  return change;
}

/* Switching between two pets */

/** Level of the better pet that unlocks switching. */
export const SWITCH_LEVEL = 40;

const newPet = (): StoredPet => ({ id: 0, lv: ONE, exp: ZERO, dp: ZERO, highSkill: false, equip: {} });

/** Returns the pet that isn't in use; a new pet with level 1 if the player has never switched. */
function storedPet(): StoredPet {
  const stored = { ...newPet(), ...conform(newPet(), petOf().tempPet) };
  return petKinds[stored.id] ? stored : { ...stored, id: 0 };
}

/** Returns the higher level of the two pets. What it unlocks is available to both. */
export const bestLevel = (): number => Math.max(petLevel(), decodeNum(storedPet().lv));

/** Returns the reason why the player can't switch pets, or undefined if they can. */
function switchRefusal(): string | undefined {
  if (isTravelling()) return '宠物正在游历，无法切换';
  return bestLevel() < SWITCH_LEVEL ? `宠物未达到${SWITCH_LEVEL}级，无法切换` : undefined;
}

/** Swaps the current pet with the stored one. Otherwise shows the reason and returns false. */
export function switchPets(): boolean {
  const refusal = switchRefusal();
  if (refusal) {
    tip(refusal);
    return false;
  }
  const pet = petOf();
  const { id, lv, exp, dp, highSkill, equip } = pet;
  Object.assign(pet, storedPet(), { tempPet: { id, lv, exp, dp, highSkill, equip } });
  save();
  refreshGear();
  return true;
}
