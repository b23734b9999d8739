import { TOKEN_LOCK } from '../data/luckyHouse.ts';
import { channel } from '../host/channel.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { decodeNum } from './encoding.ts';
import { now } from './now.ts';
import { getLastTimeStr } from './time.ts';

/*
 * Whose odds are which. All players draw alike, but for three rules on channels with `hardYouth`: `isHard` for pets,
 * `missesRarest` for gods, demons and tokens, `firstTokenLock` for the first token. Draws ask here, and so do the panels
 * that print their odds.
 */

/** An account is young for so many ms, until it has paid so many yuan; the rarest also come from this stage on. */
const YOUTH = { lasts: 30 * 24 * 3_600_000, pays: 1000, stages: 7000 };

/** An account from the future was begun by a wrong clock: it would stay young for years. */
function youthLeft(regDate: number): number {
  const age = now() - regDate;
  return age < 0 ? 0 : Math.max(0, YOUTH.lasts - age);
}

const hasPaidLittle = (): boolean => decodeNum(PlayerInfo.userData.vip.payNum) < YOUTH.pays;

/** Young accounts of the pay edition fight in the hard mode; rare pets and sets for them come less often. */
export function isHard(): boolean {
  const { regDate = 0 } = PlayerInfo.userData;
  return Global.payGame && channel.hardYouth && youthLeft(regDate) > 0 && hasPaidLittle();
}

/** Young accounts, and those without a date, draw neither the rarest god and demon nor tokens in the lucky house. */
export function missesRarest(): boolean {
  const { regDate, bestStage } = PlayerInfo.userData;
  const isYoung = regDate === undefined || youthLeft(regDate) > 0;
  return channel.hardYouth && isYoung && bestStage < YOUTH.stages && hasPaidLittle();
}

/** Every account that begins there has to draw longer before its first token. */
export const firstTokenLock = (): number => (channel.hardYouth ? TOKEN_LOCK.longFirst : TOKEN_LOCK.first);

/** What has to happen before the player draws the rarest, too; nothing once he does. */
export function rarestAfter(): string | undefined {
  if (!missesRarest()) return undefined;
  const { regDate } = PlayerInfo.userData;
  const ways = [`通过${YOUTH.stages}关`];
  if (regDate !== undefined) ways.unshift(`再过${getLastTimeStr(youthLeft(regDate) / 1000)}`);
  if (Global.payGame && !Global.cantPay) ways.push(`累计充值${YOUTH.pays}元`);
  return `${ways.join('，或')}后`;
}
