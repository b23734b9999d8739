import type { FixedMonster, MapGround } from '../battle/core/model.ts';
import type { RoadRecord } from '../core/records.ts';
import { ITEM } from './itemIds.ts';

/** One-time reward of a puzzle: a permanent damage bonus in percent for a type of cannon, or a number of items. */
export type ChallengeGift = readonly [kind: 'light' | 'shadow' | number, num: number];

interface ChallengeRow {
  /** Largest total power of the cannons on the field. */
  limit: number;
  /** Stage that the player must have reached. Without one, the previous puzzle is enough. */
  from?: number;
  gift: ChallengeGift;
}

export const CHALLENGES: readonly ChallengeRow[] = [
  { limit: 600, from: 100, gift: ['light', 5] },
  { limit: 1300, gift: ['shadow', 5] },
  { limit: 900, gift: [ITEM.doubleGold, 1] },
  { limit: 1400, gift: ['light', 5] },
  { limit: 1800, from: 200, gift: ['shadow', 5] },
  { limit: 666, gift: [ITEM.fineBread, 2] },
  { limit: 5040, gift: [ITEM.luckyTicket, 2] },
  { limit: 4800, from: 300, gift: ['light', 10] },
  { limit: 8888, gift: ['shadow', 10] },
  { limit: 5000, from: 400, gift: [ITEM.luckyTicket, 2] },
  { limit: 4100, gift: ['light', 10] },
  { limit: 4800, from: 500, gift: ['shadow', 10] },
  { limit: 4000, gift: [ITEM.luckyTicket, 2] },
  { limit: 4200, from: 600, gift: [ITEM.luckyTicket, 2] },
  { limit: 3960, gift: ['light', 10] },
  { limit: 4900, from: 700, gift: ['shadow', 10] },
  { limit: 2900, gift: [ITEM.luckyTicket, 2] },
  { limit: 7000, from: 800, gift: ['light', 15] },
  { limit: 4250, gift: ['shadow', 15] },
  { limit: 6600, from: 900, gift: [ITEM.luckyTicket, 2] },
  { limit: 8888, gift: ['light', 15] },
  { limit: 3700, from: 1000, gift: ['shadow', 15] },
  { limit: 2700, gift: [ITEM.luckyTicket, 2] },
  { limit: 2150, from: 1100, gift: ['light', 15] },
  { limit: 3700, gift: ['shadow', 15] },
];

/** Map of a puzzle, the cannons that can be used, and its monsters in order: number, look, hit points and speed. */
interface ChallengeMap {
  map: MapGround;
  roads: RoadRecord;
  cannons: number[];
  monsters: [count: number, t: string, h: number, s: number][];
}

export interface ChallengeMaps {
  /** Power of each kind of cannon, which counts towards the limit. */
  power: Record<string, number>;
  maps: ChallengeMap[];
}

/** Loads the maps. They are in a file of their own, because only few players need them. */
export const fetchChallengeMaps = async (): Promise<ChallengeMaps> =>
  (await import('./challengeMaps.json')).default as unknown as ChallengeMaps;

export const waveOf = ({ monsters }: ChallengeMap): FixedMonster[] =>
  monsters.flatMap(([count, t, h, s]) => Array.from({ length: count }, () => ({ t, h, s })));
