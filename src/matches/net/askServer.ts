import { after } from '../../engine/clock.ts';
import { matchesHaveServer, settings } from '../../settings.ts';
import { Line, openSocket } from './line.ts';
import type { MatchMark, Pushes } from './protocol.ts';

/** Seconds for which it is tried, and between two tries. */
const PATIENCE = 6;
const PAUSE = 1;

export const hasServer = (): boolean => openSocket !== undefined && matchesHaveServer();

/** Whether the player has left a match, by the answer of a server. One that gives no marks is asked for its age. */
export function wasLeft(match: MatchMark = 0, { left = false, since }: Pushes['userInfo']): boolean | undefined {
  if (typeof match === 'string') return left;
  return since ? since <= match : undefined;
}

/** Whether the player has left a match; nothing where no server can be reached. */
export function askServer(match: MatchMark | undefined, then: (left?: boolean) => void): void {
  let line: Line | undefined;
  let over = false;
  const end = (left?: boolean) => {
    if (over) return;
    over = true;
    line?.close();
    then(left);
  };
  const call = () => {
    if (over) return;
    const opened = () => line?.send('login', { id: 0, name: '', match });
    line = new Line(openSocket!, settings.pvpServer, 0, opened, () => after(PAUSE, call));
    line.handlers.userInfo = (answer) => end(wasLeft(match, answer));
  };
  after(PATIENCE, end);
  if (hasServer()) call();
}
