import { setImmediate } from 'node:timers/promises';
import type { MatchRecord } from '../src/matches/core/entry.ts';
import type { PlayerNumber } from '../src/matches/core/frame.ts';
import { Match } from '../src/matches/core/match.ts';
import { rulesHash } from '../src/matches/net/rulesHash.ts';

/** Player who has lost, or `undecided` if the match isn't over yet. */
export type Verdict = PlayerNumber | 'undecided';

/**
 * Number of frames to replay before the server continues its other work. They take about a millisecond, so the frames
 * of running matches are not late.
 */
const FRAMES_AT_ONCE = 30;

let previous: Promise<unknown> = Promise.resolve();

/**
 * Replays a match to find out who has lost, one match at a time. Resolves to undefined if that fails, or if the players
 * use other rules than the server.
 */
export function judge(record: MatchRecord, rules: string): Promise<Verdict | undefined> {
  const verdict = previous
    .then(() => (rules === rulesHash ? replay(record) : undefined))
    .catch((error) => {
      console.error('Could not replay a match:', error);
      return undefined;
    });
  previous = verdict;
  return verdict;
}

async function replay(record: MatchRecord): Promise<Verdict> {
  const match = new Match(record);
  for (const [index, { data }] of record.packs.entries()) {
    if (index % FRAMES_AT_ONCE === 0) await setImmediate();
    match.apply(data);
  }
  return match.loser ?? 'undecided';
}
