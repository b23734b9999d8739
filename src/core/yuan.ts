import { channel } from '../host/channel.ts';

/** What a price in yuan is here. */
export const yuanHere = (yuan: number): number => channel.prices[yuan] ?? yuan;
