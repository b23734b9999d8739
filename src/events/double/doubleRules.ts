import { checkActivityOn } from '../../core/calendar.ts';
import { now } from '../../core/now.ts';
import { paidToday } from '../../core/purchases.ts';
import { Global, PlayerInfo } from '../../singletons.ts';
import { running } from '../currentEvents.ts';
import type { RunningEvent } from '../schedule.ts';

/** Returns the event if it is running and the player qualifies for it. Today's payments unlock its layers. */
export function doubleEvent(): RunningEvent | undefined {
  const event = running.diamondZP;
  if (!event || Global.cantPay || !PlayerInfo.userData.vip.todayPay) return undefined;
  return now() < event.end && checkActivityOn(event.condition) ? event : undefined;
}

/** Payments of one day that unlock each layer, in yuan. */
export const NEEDS = [0, 30, 100, 300, 500, 1000, 2000, 5000] as const;

export const isOpen = (layer: number): boolean => paidToday() >= NEEDS[layer];
export const isDrawn = (layer: number): boolean => PlayerInfo.userData.activity.fanbei.includes(layer);
/** Returns whether the layer is unlocked and hasn't been drawn today. */
export const waitsIn = (layer: number): boolean => isOpen(layer) && !isDrawn(layer);

/** Returns whether any layer can be drawn. */
export const hasDoubleRedDot = (): boolean => NEEDS.some((_, layer) => waitsIn(layer));
