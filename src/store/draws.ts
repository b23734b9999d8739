import { held } from '../core/bag.ts';
import { anyLine } from '../core/cannonRules.ts';
import { random } from '../core/chance.ts';
import { type Cost, spend } from '../core/costs.ts';
import { grant } from '../core/gains.ts';
import { idOf } from '../core/kinds.ts';
import { fullerTab } from '../core/pieces.ts';
import { todayChouChange } from '../core/purchases.ts';
import { ITEM } from '../data/itemIds.ts';
import { Global, game, PlayerInfo } from '../singletons.ts';

/** So many draws at once. */
export type Draws = 1 | 10;

export const ONE_A_DAY = 5;
const DAY = 24 * 3600;
/** Light or shadow: neither may come to as many cannons. */
const CROWD = 80;

/** Of ten draws one brings a better cannon. */
const BEST = 12;

/** The crazy state lets more cannons into the small chest. */
export const cannonsIn = (draws: Draws): number => (draws === 1 ? 1 + game.getCreazyType() : draws);

export function drawsLeft(draws: Draws): number {
  const { onePaoTime, tenPaoTime } = PlayerInfo.userData;
  if (draws === 10) return tenPaoTime;
  return Global.payGame ? Number.POSITIVE_INFINITY : onePaoTime;
}

/** What comes first: a free draw, tickets, then whatever the edition asks for. */
export function priceOf(draws: Draws): 'free' | 'video' | Cost {
  const { payGame } = Global;
  if (draws === 1 && payGame && PlayerInfo.userData.onePaoFreeTime <= 0) return 'free';
  if (held(ITEM.cannonTicket) >= draws) return { kind: 'item', id: ITEM.cannonTicket, num: draws };
  if (draws === 10) return { kind: 'diamond', num: payGame ? 400 : 200 };
  return payGame ? { kind: 'diamond', num: 40 } : 'video';
}

/** Why nothing can be drawn, whatever it costs. */
export function refusalOf(draws: Draws): string | undefined {
  if (drawsLeft(draws) <= 0) return '今日次数已用完';
  return fullerTab(PlayerInfo.boxData) + cannonsIn(draws) >= CROWD ? '合成室放不下了，请合成后购买!' : undefined;
}

const cannon = (level: number): number => idOf(anyLine(), level);

/** Gives the cannons of a draw that is paid, and tells which, in their order. */
export function drawCannons(draws: Draws): number[] {
  const { userData } = PlayerInfo;
  const drawn = Array.from({ length: cannonsIn(draws) }, () => cannon(5 + Math.floor(6 * random())));
  if (draws === 10) {
    drawn[Math.floor(drawn.length * random())] = cannon(BEST);
    userData.tenPaoTime--;
  } else if (!Global.payGame) userData.onePaoTime--;
  grant(drawn.map((id) => ({ kind: 'cannon', id, num: 1 })));
  todayChouChange(draws);
  PlayerInfo.saveUserData('userData');
  return drawn;
}

/** Pays and draws; nothing when it can't be paid. */
export function buyCannons(draws: Draws, price: 'free' | Cost): number[] | undefined {
  if (price === 'free') PlayerInfo.userData.onePaoFreeTime = DAY;
  else if (!spend(price)) return undefined;
  return drawCannons(draws);
}
