import { hashRules } from '../scripts/hashRules.ts';
import type { MatchRecord } from '../src/matches/core/entry.ts';
import { Match } from '../src/matches/core/match.ts';
import type { Verdict } from './judge.ts';

/** The child process that `judge` starts for each replay. */
process.once('message', ({ record, rules }: { record: MatchRecord; rules: string }) => {
  // With other rules the result would be wrong. Calculate the hash now: files may have changed since the server
  // started.
  if (rules !== hashRules()) return;
  const match = new Match(record);
  for (const { data } of record.packs) match.apply(data);
  process.send!((match.loser ?? 'undecided') satisfies Verdict);
});
