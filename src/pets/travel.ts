import { decodeNum, encodeNum } from '../core/encoding.ts';
import { now } from '../core/now.ts';
import { SET } from '../data/itemIds.ts';
import { Global, PlayerInfo } from '../singletons.ts';

const MINUTE = 60;
/** A call of `travel` costs no food if the pet has travelled for less than this many seconds before. */
const FREE_START = 50;
/** Satiety points that a meal costs. The pet eats every minute, with the light set every two minutes. */
export const MEAL = 5;

/** Continues the pet's journey by some seconds. The pet eats on the way; without food it stops. */
export function travel(seconds: number): void {
  const { pet } = PlayerInfo.userData;
  const { youliCost, youliMaxTime, tzSkill } = Global;
  const longest = MINUTE * youliMaxTime;
  if (pet.youliTime === undefined || !(pet.youliTime < longest)) return;
  // Limit the travelled time to the time since departure, in case the clock was set forward and back again.
  const sinceDeparture = pet.yt ? Math.max(0, Math.floor((now() - pet.yt) / 1000)) : longest;
  const before = Math.min(pet.youliTime, sinceDeparture);
  let travelled = Math.min(before + seconds, longest);
  if (before >= FREE_START) {
    const mealInterval = (MINUTE * MEAL) / youliCost;
    const mealsBefore = Math.floor(before / mealInterval);
    const satiety = decodeNum(pet.exp);
    // If the food runs out, the pet stops after its last meal. Satiety below the cost of a meal is left over.
    const lastMeal = mealInterval * (mealsBefore + Math.floor(satiety / MEAL));
    travelled = Math.max(before, Math.min(travelled, lastMeal));
    const meals = Math.floor(travelled / mealInterval) - mealsBefore;
    if (meals > 0) pet.exp = encodeNum(satiety - MEAL * meals);
  }
  // With the light set, travelled time counts twice for the rewards.
  if (tzSkill === SET.light && pet.youliTime_double !== undefined) pet.youliTime_double += travelled - before;
  pet.youliTime = travelled;
}
