import { ITEM } from '../data/itemIds.ts';
import { composeBoxs, Global, game, Main, PlayerInfo } from '../singletons.ts';
import { addBagItemById } from './bag.ts';
import { diamondChange, gemChange, getStoreMoneyBaseNum, moneyChange } from './economy.ts';
import { decodeTagNum, encodeTagNum } from './encoding.ts';
import { isStar, kindOf } from './kinds.ts';
import { addMatchExperience } from './matchLevel.ts';
import { NumMath } from './numMath.ts';
import type { BigNum } from './records.ts';
import { isRecord } from './shape.ts';

/** An amount, or gold units of the stage: each is worth more than the one before. */
type Gold = { kind: 'gold'; num: BigNum } | { kind: 'gold'; units: number };

/** Everything that can be gained, in the one form that is granted, shown and flown. */
export type Gain =
  | Gold
  | { kind: 'diamond'; num: number }
  | { kind: 'gem'; num: number }
  /** Crystals and books come with their grade text. */
  | { kind: 'item'; id: number; num: number; lv?: string }
  /** A light or shadow cannon by its kind id; see core/kinds.ts for those that have stars. */
  | { kind: 'cannon'; id: number; num: number; star?: number }
  | { kind: 'tower'; num: number };

/** Whether something read from a save can be given. */
export function isGain(it: unknown): it is Gain {
  if (!isRecord(it)) return false;
  const { kind, num, id } = it;
  if (kind === 'gold') return isRecord(num) && Number(num.value) >= 0 && Number(num.unit) >= 0;
  if (kind === 'cannon' && !Main.getAttrById(Number(id))) return false;
  if (kind === 'item' && !(Number(id) > 0)) return false;
  return ['diamond', 'gem', 'item', 'cannon', 'tower'].includes(kind as string) && Number(num) > 0;
}

export const goldIn = (gold: Gold): BigNum =>
  'num' in gold ? gold.num : NumMath.multi(getStoreMoneyBaseNum(), gold.units);

/** With gold as an amount. */
export type Counted<G extends Gain = Gain> = Exclude<G, { units: number }>;

/** What they are worth now: whatever is promised, or shown later on, stays that. */
export const counted = <G extends Gain>(gains: readonly G[]) =>
  gains.map((gain) => (gain.kind === 'gold' ? { kind: 'gold', num: goldIn(gain) } : gain)) as Counted<G>[];

/** Equal things as one; crystals differ by their grade. */
export function together<G extends Gain>(gains: readonly G[]): Counted<G>[] {
  const sums = new Map<string, Counted>();
  for (const gain of counted<Gain>(gains)) {
    const { num, ...kind } = gain;
    const key = JSON.stringify(kind);
    const sum = sums.get(key);
    if (!sum) sums.set(key, { ...gain });
    else if (sum.kind === 'gold') sum.num = NumMath.add(sum.num, num as BigNum);
    else sum.num += num as number;
  }
  return [...sums.values()] as Counted<G>[];
}

/** On a festive day the diamonds of small rewards are doubled. */
export const festive = <G extends Gain>(gain: G): G =>
  gain.kind === 'diamond' && Global.isMonday ? { ...gain, num: 2 * gain.num } : gain;

/* Into the records */

/** Never lie in the bag. What the pack for the merge room brings is given by whoever sells it. */
const SHOWN_ONLY: readonly number[] = [ITEM.mergePack, ITEM.matchExperience];
export const isShownOnly = (gain: Gain): boolean => gain.kind === 'item' && SHOWN_ONLY.includes(gain.id);

/** Skill fragments for matches from 8001 on, technology fragments from 9001 on. */
export const isMatchFragment = (id: number): boolean => id > 8000 && id < 10000;

function giveFragments(id: number, num: number): void {
  const { skillSuip, bdSuip } = PlayerInfo.userData.pvpData;
  const list = id > 9000 ? bdSuip : skillSuip;
  list[id % 100] = encodeTagNum('sp', decodeTagNum(list[id % 100]) + num);
  PlayerInfo.saveUserData('userData');
}

function giveCannons(id: number, num: number, star?: number): void {
  const { type, lv } = kindOf(id);
  // Promised is promised: they also find room in a full grid.
  for (let i = 0; i < num; i++) composeBoxs.addBox(type, lv, isStar(lv) ? star : undefined, true, true);
  game.checkIsNewPao(type, lv);
}

function giveTowers(num: number): void {
  for (let i = 0; i < num; i++) PlayerInfo.boxData.haveBoxType3.push({ lv: 1, d: { t: 0 } });
  PlayerInfo.saveUserData('boxData');
  composeBoxs.updateSwitchLb();
}

const CHANGE = { diamond: diamondChange, gem: gemChange } as const;

/** Pays at once, and tells what it was. Whatever flies afterwards is only a picture of it. */
export function grant<G extends Gain>(gains: readonly G[]): Counted<G>[] {
  const given = counted(gains);
  for (const gain of given as Counted[]) {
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
