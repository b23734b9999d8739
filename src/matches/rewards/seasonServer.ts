import { hasServerResult, type LastSeason, ranks, setServerResult } from '../../core/matchRanks.ts';
import { now } from '../../core/now.ts';
import { tip } from '../../core/tip.ts';
import { after } from '../../engine/clock.ts';
import { isCount } from '../../host/askOnce.ts';
import { Net, PlayerInfo } from '../../singletons.ts';

/** Seconds to wait for an answer. */
const TIMEOUT = 2;

/**
 * Returns the parameters of a request. `m` is a checksum of time and account, so that the server can detect changes.
 */
function params() {
  const { id, openId } = PlayerInfo.userData;
  const t = now() % 10 ** 11;
  return { t, m: (t + id) % 99_991, openId };
}

/** Reads the result of the last season from the first element of a reply. */
function readSeason(reply: unknown): LastSeason | undefined {
  const first = Array.isArray(reply) ? reply[0] : undefined;
  if (!isCount(first?.zhouDw)) return undefined;
  const place = Number(first.lastRank ?? first.rank);
  return { stars: first.zhouDw, ...(isCount(place) && { place }), claimed: Number(first.can) !== 1 };
}

const isRefusal = (reply: unknown): boolean => Array.isArray(reply) && !('zhouDw' in Object(reply[0]));

/** Asks the server for the result of the last season. Without a server, the result counted on this device is used. */
export function fetchSeason(): void {
  Net.getResponse('pvp_getLastGetDate', params(), (reply) => {
    const last = readSeason(reply);
    if (last) setServerResult(last);
  });
}

const TIMEOUT_TEXT = '网络连接超时，请重试';

let isAsking = false;

/**
 * Calls `then` when the season's reward may be given. If the result came from a server, that server has to agree first.
 */
export function claimSeason(then: () => void): void {
  if (!hasServerResult()) {
    then();
    return;
  }
  if (isAsking) return;
  isAsking = true;
  const end = (text?: string) => {
    cancelTimeout();
    if (isAsking && text) tip(text);
    isAsking = false;
  };
  const cancelTimeout = after(TIMEOUT, () => end(TIMEOUT_TEXT));
  Net.getResponse('pvp_getZhouGift', params(), (reply) => {
    const last = readSeason(reply);
    const refused = isRefusal(reply);
    if (last || refused) setServerResult({ ...(last ?? ranks.last()!), claimed: refused });
    end(last ? undefined : refused ? '您已领取过了' : TIMEOUT_TEXT);
    // Give the reward even if the answer arrives after the timeout.
    if (last) then();
  });
}
