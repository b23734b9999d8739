import { asked } from '../host/asked.ts';
import { services, tell } from '../host/services.ts';
import { GameAudio, Global, Main } from '../singletons.ts';
import { now, readTime } from './now.ts';

/** Some pages have a mark of that name themselves. */
export const isOffline = (): boolean =>
  Boolean(Global.lostConnect || (globalThis as { lostConnect?: boolean }).lostConnect);

/** Asks whoever knows; the built-in answer is that the connection stands. */
export function checkConnectResponse(onOk: () => void = () => {}, onFail: () => void = () => {}): void {
  asked<boolean>(
    (answer) =>
      services.checkConnectResponse(
        () => answer(true),
        () => answer(false),
      ),
    (stands) => (stands ? onOk() : onFail()),
  );
}

/** True while the connection is lost, after a tip and a sound: the caller stops. */
export function checkConnect(noSound?: boolean, noTip?: boolean): boolean {
  if (!isOffline()) return false;
  if (!noTip) Main.showFlowTip('网络状态异常，请检查网络', undefined, -50, 200, 1.5);
  if (!noSound) GameAudio?.playEff('btn');
  return true;
}

/** Calls back with the current time, as soon as the server has told it. */
export function getGt(answer: (now: number) => void): void {
  readTime(() => answer(now()));
}

/** For a host that shows its own ranking of friends. */
export const postMessage = (command: number, ...values: unknown[]): void =>
  tell((to) => to.postMessage(command, ...values));
