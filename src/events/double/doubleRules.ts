import { checkActivityOn } from '../../core/calendar.ts';
import { now } from '../../core/now.ts';
import { paidToday } from '../../core/purchases.ts';
import { Global, PlayerInfo } from '../../singletons.ts';
import { running } from '../present.ts';
import type { RunningEvent } from '../schedule.ts';

/** The event, while the player takes part in it: its layers open with what he pays today. */
export function doubleEvent(): RunningEvent | undefined {
  const event = running.diamondZP;
  if (!event || Global.cantPay || !PlayerInfo.userData.vip.todayPay) return undefined;
  return now() < event.end && checkActivityOn(event.condition) ? event : undefined;
}

/** What a day's payments must reach, in yuan, layer by layer. */
export const NEEDS = [0, 30, 100, 300, 500, 1000, 2000, 5000] as const;

export const isOpen = (layer: number): boolean => paidToday() >= NEEDS[layer];
export const isDrawn = (layer: number): boolean => PlayerInfo.userData.activity.fanbei.includes(layer);
/** It can be drawn today. */
export const waitsIn = (layer: number): boolean => isOpen(layer) && !isDrawn(layer);

export const doubleCalls = (): boolean => NEEDS.some((_, layer) => waitsIn(layer));
