import { pick } from '../core/chance.ts';
import { decodeNum } from '../core/encoding.ts';
import { type FixedGain, grant } from '../core/gains.ts';
import { now } from '../core/now.ts';
import { createEquip } from '../core/petEquipment.ts';
import { addQuestNum } from '../core/quests.ts';
import type { PetEquip } from '../core/records.ts';
import { ITEM, SET } from '../data/itemIds.ts';
import { Global, Main, PlayerInfo } from '../singletons.ts';
import { gearCount } from './gearRules.ts';
import { petLevel } from './petRules.ts';
import { MEAL } from './travel.ts';

const MINUTE = 60;
/** Maximum number of minutes that bring rewards. */
const MAX_MINUTES = 120;
/** Pet level that unlocks journeys. */
export const TRAVEL_LEVEL = 30;
/** Seconds by which the displayed time is ahead. */
const DISPLAY_LEAD = 5;

/** Chances to find something in each travelled minute. */
export const FIND_CHANCES = { gear: 0.03, diamond: 0.1, bread: 0.01, pill: 0.1 } as const;
/** Minimum number of minutes for finding pills. */
const MIN_MINUTES_FOR_PILLS = 20;

/** Returns true with the given probability. */
const happens = (chance: number): boolean => pick([chance, 1 - chance]) === 0;

export function isTravelling(): boolean {
  const { youliTime, yt } = PlayerInfo.userData.pet;
  return youliTime !== undefined || Boolean(yt);
}

/** Returns the travelled time as text. */
export const travelText = (): string =>
  `${Math.floor(((PlayerInfo.userData.pet.youliTime ?? 0) + DISPLAY_LEAD) / MINUTE)}分钟`;

/** Returns why the journey can't continue: maximum time reached, or no food left. */
export function travelEnd(): string | undefined {
  const { youliTime, exp } = PlayerInfo.userData.pet;
  if (youliTime === undefined) return undefined;
  if (youliTime >= MINUTE * Global.youliMaxTime) return '已游历满，可以召回';
  return decodeNum(exp) < MEAL ? '饱食度不足，喂食后继续' : undefined;
}

export const travelEnded = (): boolean => travelEnd() !== undefined;

/** Returns the seconds since departure, including those in which the pet has waited for food. */
function secondsAway(): number {
  const { youliTime = 0, yt } = PlayerInfo.userData.pet;
  return yt ? Math.floor((now() - yt) / 1000) : youliTime;
}

/** Returns the reason why the pet can't leave or, if it is travelling, can't return yet. */
export function travelRefusal(): string | undefined {
  const { youliLessTime, youliCost, equipNum } = Global;
  if (gearCount() >= equipNum) return '装备已满，请升级科技或回收';
  if (isTravelling()) return secondsAway() < MINUTE * youliLessTime ? `游历时间不足${youliLessTime}分钟` : undefined;
  if (petLevel() < TRAVEL_LEVEL) return `宠物达到${TRAVEL_LEVEL}级才能外出游历`;
  const neededSatiety = Math.ceil(youliLessTime * youliCost);
  return decodeNum(PlayerInfo.userData.pet.exp) < neededSatiety ? `至少需要${neededSatiety}点饱食度` : undefined;
}

/** Starts a journey. Returns the reason if that isn't possible. */
export function startTravel(): string | undefined {
  const refusal = travelRefusal();
  if (refusal || isTravelling()) return refusal;
  Object.assign(PlayerInfo.userData.pet, { youliTime: 0, youliTime_double: 0, yt: now() });
  addQuestNum('youli');
  PlayerInfo.saveUserData('userData');
  return undefined;
}

/** Returns the number of minutes for which the pet brings rewards. With the light set, travelled time counts twice. */
function rewardedMinutes(): number {
  const { youliTime = 0, youliTime_double = 0 } = PlayerInfo.userData.pet;
  const limited = (seconds: number) => Math.max(0, Math.min(MAX_MINUTES, Math.floor(seconds / MINUTE)));
  const travelled = limited(Math.min(youliTime, secondsAway()));
  return Global.tzSkill === SET.light ? travelled + limited(youliTime_double) : travelled;
}

/** Ends the journey, if possible, and grants the rewards. Equipment is added even if the bag is full. */
export function endTravel(): { gains: FixedGain[]; pieces: PetEquip[] } {
  if (!isTravelling() || travelRefusal()) return { gains: [], pieces: [] };
  const minutes = rewardedMinutes();
  const { pet } = PlayerInfo.userData;
  delete pet.youliTime;
  delete pet.youliTime_double;
  delete pet.yt;
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);

  const pieces: PetEquip[] = [];
  let [diamonds, breads, pills] = [0, 0, 0];
  for (let minute = 0; minute < minutes; minute++) {
    if (happens(FIND_CHANCES.gear)) pieces.push(createEquip());
    if (happens(FIND_CHANCES.diamond)) diamonds++;
    if (happens(FIND_CHANCES.bread)) breads++;
    if (minutes >= MIN_MINUTES_FOR_PILLS && happens(FIND_CHANCES.pill)) pills++;
  }
  const found: FixedGain[] = [
    { kind: 'diamond', num: diamonds },
    { kind: 'item', id: ITEM.fineBread, num: breads },
    { kind: 'item', id: ITEM.washPill, num: pills },
  ];
  const gains = found.filter(({ num }) => Number(num) > 0);
  grant(gains);
  return { gains, pieces };
}
