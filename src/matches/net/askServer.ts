import { after } from '../../engine/clock.ts';
import { settings } from '../../settings.ts';
import { Global } from '../../singletons.ts';
import { Line, openSocket } from './line.ts';

/** Seconds for which it is tried, and between two tries. */
const PATIENCE = 6;
const PAUSE = 1;

/** Fixed test values keep a game to itself, unless matches are what is tested. */
export const hasServer = (): boolean => Boolean(openSocket && settings.pvpServer) && (!Global.test || settings.testPvp);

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
