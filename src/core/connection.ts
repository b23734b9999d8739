import { GameAudio, Global, Main } from '../singletons.ts';
import { now } from './now.ts';

export function checkConnect(noSound?: boolean, noTip?: boolean): boolean {
  if (!Global.lostConnect) return false;
  if (!noTip) Main.showFlowTip('网络状态异常，请检查网络', undefined, -50, 200, 1.5);
  if (!noSound) GameAudio?.playEff('btn');
  return true;
}

export function checkConnectResponse(onOk?: () => void): void {
  onOk?.();
}

export function getGt(answer: (now: number) => void): void {
  answer(now());
}

export function postMessage(): void {}
