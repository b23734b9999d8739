import { after } from '../../engine/clock.ts';
import { matchesHaveServer, settings } from '../../settings.ts';
import { Line, openSocket } from './line.ts';
import type { MatchMark, Pushes } from './protocol.ts';

/** Seconds for which it is tried, and between two tries. */
const PATIENCE = 6;
const PAUSE = 1;

export const hasServer = (): boolean => openSocket !== undefined && matchesHaveServer();

/** How a match has ended for a player who didn't see it. `off`: it costs nobody anything. */
export type Unseen = 'won' | 'left' | 'off';

/** By the answer of a server. One that gives no marks is asked for its age. */
export function endBy(match: MatchMark = 0, { left, won, since }: Pushes['userInfo']): Unseen | undefined {
  if (typeof match === 'string') return won ? 'won' : left ? 'left' : 'off';
  return since ? (since <= match ? 'left' : 'off') : undefined;
}

/** Nothing where no server can be reached. */
export function askServer(match: MatchMark | undefined, then: (end?: Unseen) => void): void {
  let line: Line | undefined;
  let over = false;
  const end = (how?: Unseen) => {
    if (over) return;
    over = true;
    line?.close();
    then(how);
  };
  const call = () => {
    if (over) return;
    const opened = () => line?.send('login', { id: 0, name: '', match });
    line = new Line(openSocket!, settings.pvpServer, 0, opened, () => after(PAUSE, call));
    line.handlers.userInfo = (answer) => end(endBy(match, answer));
  };
  after(PATIENCE, end);
  if (hasServer()) call();
}
