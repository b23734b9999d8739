import { matchSetup } from '../../src/data/matches.ts';
import { type MatchRecord, sanitizeEntry } from '../../src/matches/core/entry.ts';

/** Returns the record of a match between two players, before its first frame. */
export const matchRecord = (one: object, two: object): MatchRecord => ({
  rs: 0,
  gameTimeLimit: 300,
  monsterMax: 120,
  monsterJGPer: 0.9,
  bp1: [],
  bp2: [],
  boxConfig: matchSetup.boxConfig,
  monsterData: matchSetup.monsterData,
  player1: sanitizeEntry(one),
  player2: sanitizeEntry(two),
  isPlayer1: true,
  packs: [],
});
