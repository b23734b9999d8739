import { decodeNum, encodeNum } from '../core/encoding.ts';
import { now } from '../core/now.ts';
import { SET } from '../data/itemIds.ts';
import { Global, PlayerInfo } from '../singletons.ts';

const MINUTE = 60;
/** Sooner after it has left, the pet needs no food for what passes at once. */
const FREE_START = 50;
/** The pet eats it each minute, and with half the hunger every second one. */
export const MEAL = 5;

/** A pet eats on its travels; without food it comes no further. */
export function travel(seconds: number): void {
  const { pet } = PlayerInfo.userData;
  const { youliCost, youliMaxTime, tzSkill } = Global;
  const longest = MINUTE * youliMaxTime;
  if (pet.youliTime === undefined || !(pet.youliTime < longest)) return;
  // A clock that was set forward and back again must not have made it travel.
  const since = pet.yt ? Math.max(0, Math.floor((now() - pet.yt) / 1000)) : longest;
  const before = Math.min(pet.youliTime, since);
  let travelled = Math.min(before + seconds, longest);
  if (before >= FREE_START) {
    const leg = (MINUTE * MEAL) / youliCost;
    const legs = Math.floor(before / leg);
    const food = decodeNum(pet.exp);
    // It rests where it had its last meal, and leaves what is less than another one.
    travelled = Math.max(before, Math.min(travelled, leg * (legs + Math.floor(food / MEAL))));
    const meals = Math.floor(travelled / leg) - legs;
    if (meals > 0) pet.exp = encodeNum(food - MEAL * meals);
  }
  // This set counts travelled time of its own.
  if (tzSkill === SET.light && pet.youliTime_double !== undefined) pet.youliTime_double += travelled - before;
  pet.youliTime = travelled;
}
