import { after } from '../../engine/clock.ts';
import { matchesHaveServer, settings } from '../../settings.ts';
import { Line, openSocket } from './line.ts';

/** Seconds for which it is tried, and between two tries. */
const PATIENCE = 6;
const PAUSE = 1;

export const hasServer = (): boolean => openSocket !== undefined && matchesHaveServer();

/** Since when the server has been there, by its own clock; nothing where none can be reached. */
export function askServer(then: (since?: number) => void): void {
  let line: Line | undefined;
  let over = false;
  const end = (since?: number) => {
    if (over) return;
    over = true;
    line?.close();
    then(since);
  };
  const call = () => {
    if (over) return;
    const opened = () => line?.send('login', { id: 0, name: '' });
    line = new Line(openSocket!, settings.pvpServer, 0, opened, () => after(PAUSE, call));
    line.handlers.userInfo = ({ since }) => end(since);
  };
  after(PATIENCE, end);
  if (hasServer()) call();
}
