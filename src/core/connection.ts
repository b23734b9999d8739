import { GameAudio, Global, Main } from '../singletons.ts';
import { now } from './now.ts';

/** True while the connection is lost, after a tip and a sound: the caller stops. */
export function checkConnect(noSound?: boolean, noTip?: boolean): boolean {
  if (!Global.lostConnect) return false;
  if (!noTip) Main.showFlowTip('网络状态异常，请检查网络', undefined, -50, 200, 1.5);
  if (!noSound) GameAudio?.playEff('btn');
  return true;
}

export function getGt(answer: (now: number) => void): void {
  answer(now());
}

/** For a host that shows its own ranking of friends. */
export function postMessage(_command: number, ..._values: unknown[]): void {}
