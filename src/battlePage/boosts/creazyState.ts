import { getNormalTime } from '../../core/clock/days.ts';
import { now } from '../../core/now.ts';
import { tip } from '../../core/tip.ts';
import { Global, PlayerInfo, runs } from '../../singletons.ts';
import { type CreazyChange, updateCreazyRecord } from './creazyRules.ts';

const MESSAGES: Readonly<Record<CreazyChange, string>> = {
  half: '半狂状态开启',
  full: '疯狂状态开启',
  raised: '半狂状态升级',
  halfOver: '半狂状态已到期',
  fullOver: '疯狂状态已到期',
};

/** Updates the crazy state after each video and once a second. The pay edition doesn't have it. */
export function updateCreazy(present = now(), midnight = getNormalTime(present), first = false): void {
  if (Global.payGame) return;
  const change = updateCreazyRecord(PlayerInfo.userData, { now: present, midnight, first });
  if (!change) return;
  // These runs were started without an end.
  if (change === 'fullOver') for (const run of ['doubleSpeed', 'autoAdd', 'autoCompose'] as const) runs[run].stop();
  tip(MESSAGES[change]);
  PlayerInfo.saveUserData('userData');
}
