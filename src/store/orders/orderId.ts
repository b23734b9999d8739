import { random } from '../../core/chance.ts';
import { now } from '../../core/now.ts';

/** The numbers of orders are the time they were made at, with three more digits. */
const SHARP = 1000;

export const newOrderId = (): number => now() * SHARP + Math.floor(SHARP * random());

/** In ms. */
export const orderedAt = (id: number): number => Math.floor(id / SHARP);
