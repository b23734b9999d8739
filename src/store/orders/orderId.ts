import { random } from '../../core/chance.ts';
import { now } from '../../core/now.ts';

/** The id of an order is its time in ms, followed by three random digits. */
const SHARP = 1000;

export const newOrderId = (): number => now() * SHARP + Math.floor(SHARP * random());

/** Returns the time of an order, in ms. */
export const orderedAt = (id: number): number => Math.floor(id / SHARP);
