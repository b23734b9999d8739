import { itemCount } from '../core/bag.ts';
import { cannonId } from '../core/cannonKinds.ts';
import { randomCannonType, randomChestLevel } from '../core/cannonRules.ts';
import { random } from '../core/chance.ts';
import { type Cost, spend } from '../core/costs.ts';
import { grant } from '../core/gains.ts';
import { cannonsOnFullerTab } from '../core/pieces.ts';
import { todayChouChange } from '../core/purchases.ts';
import { ITEM } from '../data/itemIds.ts';
import { Global, game, PlayerInfo } from '../singletons.ts';

/** Number of draws in a purchase. */
export type Draws = 1 | 10;

/** Maximum number of single draws a day in the video edition. */
export const DAILY_SINGLE_DRAWS = 5;
const DAY = 24 * 3600;
/** A draw must not bring the number of light or shadow cannons up to this limit. */
const CANNON_LIMIT = 80;

/** Level of the one better cannon in ten draws. */
const BEST_LEVEL = 12;

/** Returns the number of cannons in a chest. The crazy states add cannons to a single draw. */
export const cannonsIn = (draws: Draws): number => (draws === 1 ? 1 + game.getCreazyType() : draws);

export function drawsLeft(draws: Draws): number {
  const { onePaoTime, tenPaoTime } = PlayerInfo.userData;
  if (draws === 10) return tenPaoTime;
  return Global.payGame ? Number.POSITIVE_INFINITY : onePaoTime;
}

/** Returns the price: nothing if a free draw is available, else tickets, else what the edition asks for. */
export function priceOf(draws: Draws): 'free' | 'video' | Cost {
  const { payGame } = Global;
  if (draws === 1 && payGame && PlayerInfo.userData.onePaoFreeTime <= 0) return 'free';
  if (itemCount(ITEM.cannonTicket) >= draws) return { kind: 'item', id: ITEM.cannonTicket, num: draws };
  if (draws === 10) return { kind: 'diamond', num: payGame ? 400 : 200 };
  return payGame ? { kind: 'diamond', num: 40 } : 'video';
}

/** Returns why the player can't draw at any price, or undefined if they can. */
export function drawBlockedReason(draws: Draws): string | undefined {
  if (drawsLeft(draws) <= 0) return '今日次数已用完';
  return cannonsOnFullerTab(PlayerInfo.boxData) + cannonsIn(draws) >= CANNON_LIMIT
    ? '合成室放不下了，请合成后购买!'
    : undefined;
}

const randomCannon = (level: number): number => cannonId(randomCannonType(), level);

/** Grants the cannons of a paid draw. Returns their ids in the order in which they come out of the chest. */
export function drawCannons(draws: Draws): number[] {
  const { userData } = PlayerInfo;
  const drawn = Array.from({ length: cannonsIn(draws) }, () => randomCannon(randomChestLevel()));
  if (draws === 10) {
    drawn[Math.floor(drawn.length * random())] = randomCannon(BEST_LEVEL);
    userData.tenPaoTime--;
  } else if (!Global.payGame) userData.onePaoTime--;
  grant(drawn.map((id) => ({ kind: 'cannon', id, num: 1 })));
  todayChouChange(draws);
  PlayerInfo.saveUserData('userData');
  return drawn;
}

/** Pays for a draw and returns its cannons, or undefined if the player can't pay. */
export function buyCannons(draws: Draws, price: 'free' | Cost): number[] | undefined {
  if (price === 'free') PlayerInfo.userData.onePaoFreeTime = DAY;
  else if (!spend(price)) return undefined;
  return drawCannons(draws);
}
