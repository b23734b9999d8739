import { channel } from '../host/channel.ts';

/** Returns the price that the current channel charges instead of the usual one, both in yuan. */
export const channelPrice = (yuan: number): number => channel.prices[yuan] ?? yuan;
