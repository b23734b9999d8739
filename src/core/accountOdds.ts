import { TOKEN_LOCK } from '../data/luckyHouse.ts';
import { channel } from '../host/channel.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { getLastTimeStr } from './durations.ts';
import { decodeNum } from './encoding.ts';
import { now } from './now.ts';

/*
 * Odds that depend on the player. They are the same for everybody, except on channels with `hardForNewPlayers`: there
 * `isHard` makes rare pets less likely, `excludesRarest` excludes the rarest gods, demons and tokens, and
 * `firstTokenLock` delays the first token. Draws use these functions, and so do the panels that display the odds.
 */

/**
 * An account counts as new below this age in ms, this sum of payments in yuan, and (for the rarest prizes) this stage.
 */
const NEW_ACCOUNT = { age: 30 * 24 * 3_600_000, yuan: 1000, stage: 7000 };

/**
 * Returns the ms until the account is old enough. A registration date in the future comes from a wrong clock: the
 * account counts as old then, or it would stay new for years.
 */
function untilOldEnough(regDate: number): number {
  const age = now() - regDate;
  return age < 0 ? 0 : Math.max(0, NEW_ACCOUNT.age - age);
}

const hasPaidLittle = (): boolean => decodeNum(PlayerInfo.userData.vip.payNum) < NEW_ACCOUNT.yuan;

/**
 * Returns whether the player is in hard mode, with tougher monsters and fewer rare pets and equipment sets. It applies
 * to new accounts of the pay edition that have paid little.
 */
export function isHard(): boolean {
  const { regDate = 0 } = PlayerInfo.userData;
  return Global.payGame && channel.hardForNewPlayers && untilOldEnough(regDate) > 0 && hasPaidLittle();
}

/**
 * Returns whether the rarest god, the rarest demon and the lucky house tokens are excluded from the player's draws.
 * Accounts without a registration date count as new.
 */
export function excludesRarest(): boolean {
  const { regDate, bestStage } = PlayerInfo.userData;
  const isYoung = regDate === undefined || untilOldEnough(regDate) > 0;
  return channel.hardForNewPlayers && isYoung && bestStage < NEW_ACCOUNT.stage && hasPaidLittle();
}

/**
 * Returns the number of draws before the first token can appear. On channels with `hardForNewPlayers` it is higher for
 * every player.
 */
export const firstTokenLock = (): number => (channel.hardForNewPlayers ? TOKEN_LOCK.longFirst : TOKEN_LOCK.first);

/** Returns a text that says when the player can draw the rarest prizes, or undefined if they already can. */
export function rarestAfter(): string | undefined {
  if (!excludesRarest()) return undefined;
  const { regDate } = PlayerInfo.userData;
  const ways = [`通过${NEW_ACCOUNT.stage}关`];
  if (regDate !== undefined) ways.unshift(`再过${getLastTimeStr(untilOldEnough(regDate) / 1000)}`);
  if (Global.payGame && !Global.cantPay) ways.push(`累计充值${NEW_ACCOUNT.yuan}元`);
  return `${ways.join('，或')}后`;
}
