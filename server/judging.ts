import type { MatchRecord } from '../src/matches/core/entry.ts';
import { Match } from '../src/matches/core/match.ts';

process.once('message', (record: MatchRecord) => {
  const match = new Match(record);
  for (const { data } of record.packs) match.apply(data);
  process.send!(match.loser ?? 'open');
});
