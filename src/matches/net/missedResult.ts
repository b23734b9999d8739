import { after } from '../../engine/clock.ts';
import { matchesHaveServer, settings } from '../../settings.ts';
import type { MatchId, Pushes } from './protocol.ts';
import { openSocket, ServerConnection } from './serverConnection.ts';

/** Seconds after which the game gives up, and seconds between two attempts. */
const TIMEOUT = 6;
const RETRY_AFTER = 1;

export const hasServer = (): boolean => openSocket !== undefined && matchesHaveServer();

/** Result of a match whose end the player didn't see. A cancelled match doesn't count. */
export type MissedResult = 'won' | 'left' | 'cancelled';

/**
 * Reads the result from a server's answer. A server without match ids only tells when it started: if that was after the
 * beginning of the match, the match was cancelled.
 */
export function missedResultOf(match: MatchId = 0, { left, won, since }: Pushes['userInfo']): MissedResult | undefined {
  if (typeof match === 'string') return won ? 'won' : left ? 'left' : 'cancelled';
  return since ? (since <= match ? 'left' : 'cancelled') : undefined;
}

/** Asks the server how a match has ended. Calls `then` without a result if no server can be reached. */
export function askForResult(match: MatchId | undefined, then: (result?: MissedResult) => void): void {
  let connection: ServerConnection | undefined;
  let isOver = false;
  const finish = (result?: MissedResult) => {
    if (isOver) return;
    isOver = true;
    connection?.close();
    then(result);
  };
  const connect = () => {
    if (isOver) return;
    const opened = () => connection?.send('login', { id: 0, name: '', match });
    connection = new ServerConnection(openSocket!, settings.pvpServer, 0, opened, () => after(RETRY_AFTER, connect));
    connection.handlers.userInfo = (answer) => finish(missedResultOf(match, answer));
  };
  after(TIMEOUT, finish);
  if (hasServer()) connect();
}
