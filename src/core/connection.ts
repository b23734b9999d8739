import { askOnce } from '../host/askOnce.ts';
import { callService, services } from '../host/services.ts';
import { GameAudio, Global } from '../singletons.ts';
import { now, readTime } from './now.ts';
import { tip } from './tip.ts';

/** Returns whether the connection is lost. The page around the game can set a global `lostConnect` itself. */
export const isOffline = (): boolean =>
  Boolean(Global.lostConnect || (globalThis as { lostConnect?: boolean }).lostConnect);

/** Asks the service whether the connection works. The built-in service always says yes. */
export function checkConnectResponse(onOk: () => void = () => {}, onFail: () => void = () => {}): void {
  askOnce<boolean>(
    (answer) =>
      services.checkConnectResponse(
        () => answer(true),
        () => answer(false),
      ),
    (isConnected) => (isConnected ? onOk() : onFail()),
  );
}

/** Returns true if the connection is lost, and tells the player. Callers have to stop then. */
export function checkConnect(noSound?: boolean, noTip?: boolean): boolean {
  if (!isOffline()) return false;
  if (!noTip) tip('网络状态异常，请检查网络', { startY: -50, timeScale: 1.5 });
  if (!noSound) GameAudio?.playEff('btn');
  return true;
}

/** Calls back with the current time, once the server has answered or the request has timed out. */
export function getGt(answer: (now: number) => void): void {
  readTime(() => answer(now()));
}

/** Sends a command to hosts that draw the ranking of friends themselves. */
export const postMessage = (command: number, ...values: unknown[]): void =>
  callService((to) => to.postMessage(command, ...values));
