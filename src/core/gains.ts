import { ITEM } from '../data/itemIds.ts';
import { composeBoxs, Global, game, Main, PlayerInfo } from '../singletons.ts';
import { addBagItemById } from './bag.ts';
import { isStar, kindOf } from './cannonKinds.ts';
import { diamondChange, gemChange, getStoreMoneyBaseNum, moneyChange } from './economy.ts';
import { decodeTagNum, encodeTagNum } from './encoding.ts';
import { addMatchExperience } from './matchLevel.ts';
import { NumMath } from './numMath.ts';
import type { BigNum } from './records.ts';
import { isRecord } from './shape.ts';

/** A fixed amount, or a multiple of the gold unit, which grows with the stage. */
type Gold = { kind: 'gold'; num: BigNum } | { kind: 'gold'; units: number };

/** Everything that a player can receive. The same value is granted, shown in lists and animated. */
export type Gain =
  | Gold
  | { kind: 'diamond'; num: number }
  | { kind: 'gem'; num: number }
  /** `lv` is the grade of crystals and books, such as "a3". */
  | { kind: 'item'; id: number; num: number; lv?: string }
  /**
   * A light or shadow cannon. `id` is its kind, and `star` only matters for kinds that have stars
   * (core/cannonKinds.ts).
   */
  | { kind: 'cannon'; id: number; num: number; star?: number }
  | { kind: 'tower'; num: number };

/** Returns whether a value read from a save is a valid gain. */
export function isGain(it: unknown): it is Gain {
  if (!isRecord(it)) return false;
  const { kind, num, id } = it;
  if (kind === 'gold') return isRecord(num) && Number(num.value) >= 0 && Number(num.unit) >= 0;
  if (kind === 'cannon' && !Main.getAttrById(Number(id))) return false;
  if (kind === 'item' && !(Number(id) > 0)) return false;
  return ['diamond', 'gem', 'item', 'cannon', 'tower'].includes(kind as string) && Number(num) > 0;
}

/** Returns the amount of gold. Units are converted at the current stage. */
export const goldAmount = (gold: Gold): BigNum =>
  'num' in gold ? gold.num : NumMath.multi(getStoreMoneyBaseNum(), gold.units);

/** A gain with a fixed amount of gold instead of gold units. */
export type FixedGain<G extends Gain = Gain> = Exclude<G, { units: number }>;

/** Converts gold units to fixed amounts, so that a promised reward doesn't change with the stage. */
export const withFixedGold = <G extends Gain>(gains: readonly G[]) =>
  gains.map((gain) => (gain.kind === 'gold' ? { kind: 'gold', num: goldAmount(gain) } : gain)) as FixedGain<G>[];

/** Adds up equal gains. Crystals of different grades stay separate. */
export function mergeGains<G extends Gain>(gains: readonly G[]): FixedGain<G>[] {
  const sums = new Map<string, FixedGain>();
  for (const gain of withFixedGold<Gain>(gains)) {
    const { num, ...kind } = gain;
    const key = JSON.stringify(kind);
    const sum = sums.get(key);
    if (!sum) sums.set(key, { ...gain });
    else if (sum.kind === 'gold') sum.num = NumMath.add(sum.num, num as BigNum);
    else sum.num += num as number;
  }
  return [...sums.values()] as FixedGain<G>[];
}

/** Doubles diamonds on bonus days. Used for small rewards only. */
export const doubledOnBonusDays = <G extends Gain>(gain: G): G =>
  gain.kind === 'diamond' && Global.isMonday ? { ...gain, num: 2 * gain.num } : gain;

/* Granting */

/** Items that are shown but never stored in the bag. The shop itself applies the contents of the merge pack. */
const SHOWN_ONLY: readonly number[] = [ITEM.mergePack, ITEM.matchExperience];
export const isShownOnly = (gain: Gain): boolean => gain.kind === 'item' && SHOWN_ONLY.includes(gain.id);

/** Returns whether an item is a fragment for matches: skills start at 8001, technologies at 9001. */
export const isMatchFragment = (id: number): boolean => id > 8000 && id < 10000;

function giveFragments(id: number, num: number): void {
  const { skillSuip, bdSuip } = PlayerInfo.userData.pvpData;
  const list = id > 9000 ? bdSuip : skillSuip;
  list[id % 100] = encodeTagNum('sp', decodeTagNum(list[id % 100]) + num);
  PlayerInfo.saveUserData('userData');
}

function giveCannons(id: number, num: number, star?: number): void {
  const { type, lv } = kindOf(id);
  // Add them even if the grid is full: the player has already earned them.
  for (let i = 0; i < num; i++) composeBoxs.addBox(type, lv, isStar(lv) ? star : undefined, true, true);
  game.checkIsNewPao(type, lv);
}

function giveTowers(num: number): void {
  for (let i = 0; i < num; i++) PlayerInfo.boxData.haveBoxType3.push({ lv: 1, d: { t: 0 } });
  PlayerInfo.saveUserData('boxData');
  composeBoxs.updateSwitchLb();
}

const CHANGE = { diamond: diamondChange, gem: gemChange } as const;

/** Grants gains at once and returns them with fixed amounts of gold. Animations that follow change nothing. */
export function grant<G extends Gain>(gains: readonly G[]): FixedGain<G>[] {
  const given = withFixedGold(gains);
  for (const gain of given as FixedGain[]) {
    if (gain.kind === 'item' && gain.id === ITEM.matchExperience) addMatchExperience(gain.num);
    if (isShownOnly(gain)) continue;
    if (gain.kind === 'gold') moneyChange(gain.num, true);
    else if (gain.kind === 'diamond' || gain.kind === 'gem') CHANGE[gain.kind](gain.num);
    else if (gain.kind === 'cannon') giveCannons(gain.id, gain.num, gain.star);
    else if (gain.kind === 'tower') giveTowers(gain.num);
    else if (isMatchFragment(gain.id)) giveFragments(gain.id, gain.num);
    else addBagItemById('items', gain.id, gain.num, gain.lv);
  }
  return given;
}
