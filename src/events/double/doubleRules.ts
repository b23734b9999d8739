import { Global, PlayerInfo } from '../../singletons.ts';
import { running } from '../present.ts';
import type { RunningEvent } from '../schedule.ts';

/** The event, while the player takes part in it: its layers open with what he pays today. */
export const doubleEvent = (): RunningEvent | undefined =>
  Global.cantPay || !PlayerInfo.userData.vip.todayPay ? undefined : running.diamondZP;

/** A layer is open and not drawn yet. */
export const doubleCalls = (): boolean => false;
