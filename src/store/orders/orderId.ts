import { random } from '../../core/chance.ts';
import { now } from '../../core/now.ts';

/** The id of an order is its time in ms, followed by three random digits. */
const IDS_PER_MS = 1000;

export const newOrderId = (): number => now() * IDS_PER_MS + Math.floor(IDS_PER_MS * random());

/** Returns the time of an order, in ms. */
export const orderedAt = (id: number): number => Math.floor(id / IDS_PER_MS);
