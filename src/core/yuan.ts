import { host } from '../host/index.ts';

/** Prices that some hosts don't know, and what these take instead. */
const INSTEAD: Readonly<Record<number, { yuan: number; on: readonly string[] }>> = {
  138: { yuan: 128, on: ['bilibili', 'wx', 'tt'] },
  348: { yuan: 328, on: ['bilibili', 'wx'] },
};

/** What a price in yuan is here. */
export const yuanHere = (yuan: number): number => (INSTEAD[yuan]?.on.includes(host.name) ? INSTEAD[yuan].yuan : yuan);
