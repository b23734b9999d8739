import { checkActivityOn } from '../../core/eventConditions.ts';
import { now } from '../../core/now.ts';
import { paidToday } from '../../core/purchases.ts';
import { Global, PlayerInfo } from '../../singletons.ts';
import { running } from '../currentEvents.ts';
import type { RunningEvent } from '../schedule.ts';

/** Returns the double-card event if it is running and this player can take part in it. */
export function doubleEvent(): RunningEvent | undefined {
  const event = running.diamondZP;
  if (!event || Global.cantPay || !PlayerInfo.userData.vip.todayPay) return undefined;
  return now() < event.end && checkActivityOn(event.condition) ? event : undefined;
}

/** Total payments of today that unlock each layer, in yuan. */
export const LAYER_PAYMENTS = [0, 30, 100, 300, 500, 1000, 2000, 5000] as const;

export const isUnlocked = (layer: number): boolean => paidToday() >= LAYER_PAYMENTS[layer];
export const isDrawn = (layer: number): boolean => PlayerInfo.userData.activity.fanbei.includes(layer);
/** Returns whether the layer is unlocked and hasn't been drawn today. */
export const canDraw = (layer: number): boolean => isUnlocked(layer) && !isDrawn(layer);

/** Returns whether any layer can be drawn. */
export const hasDoubleRedDot = (): boolean => LAYER_PAYMENTS.some((_, layer) => canDraw(layer));
