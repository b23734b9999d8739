import { markRules } from '../scripts/markRules.ts';
import type { MatchRecord } from '../src/matches/core/entry.ts';
import { Match } from '../src/matches/core/match.ts';

process.once('message', ({ record, rules }: { record: MatchRecord; rules: string }) => {
  // By other rules it would come out otherwise. Asked here, since files may have changed after the server's start.
  if (rules !== markRules()) return;
  const match = new Match(record);
  for (const { data } of record.packs) match.apply(data);
  process.send!(match.loser ?? 'open');
});
