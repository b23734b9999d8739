import { after } from '../../engine/clock.ts';
import { matchesHaveServer, settings } from '../../settings.ts';
import type { MatchMark, Pushes } from './protocol.ts';
import { openSocket, ServerConnection } from './serverConnection.ts';

/** Seconds after which the game gives up, and seconds between two attempts. */
const TIMEOUT = 6;
const RETRY_AFTER = 1;

export const hasServer = (): boolean => openSocket !== undefined && matchesHaveServer();

/** Result of a match whose end the player didn't see. `off`: it was cancelled and doesn't count. */
export type MissedResult = 'won' | 'left' | 'off';

/**
 * Reads the result from a server's answer. A server without match ids only tells when it started: if that was after the
 * beginning of the match, the match was cancelled.
 */
export function missedResultOf(
  match: MatchMark = 0,
  { left, won, since }: Pushes['userInfo'],
): MissedResult | undefined {
  if (typeof match === 'string') return won ? 'won' : left ? 'left' : 'off';
  return since ? (since <= match ? 'left' : 'off') : undefined;
}

/** Asks the server how a match has ended. Calls `then` without a result if no server can be reached. */
export function askForResult(match: MatchMark | undefined, then: (end?: MissedResult) => void): void {
  let line: ServerConnection | undefined;
  let over = false;
  const end = (how?: MissedResult) => {
    if (over) return;
    over = true;
    line?.close();
    then(how);
  };
  const call = () => {
    if (over) return;
    const opened = () => line?.send('login', { id: 0, name: '', match });
    line = new ServerConnection(openSocket!, settings.pvpServer, 0, opened, () => after(RETRY_AFTER, call));
    line.handlers.userInfo = (answer) => end(missedResultOf(match, answer));
  };
  after(TIMEOUT, end);
  if (hasServer()) call();
}
