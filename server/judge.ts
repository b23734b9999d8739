import { fork } from 'node:child_process';
import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { MatchRecord } from '../src/matches/core/entry.ts';
import type { PlayerNumber } from '../src/matches/core/frame.ts';

/** Player who has lost, or `open` if the match isn't decided yet. */
export type Verdict = PlayerNumber | 'open';

const LONGEST = 20_000;
const cwd = dirname(fileURLToPath(import.meta.url));

let last: Promise<unknown> = Promise.resolve();

/**
 * Replays a match to find out who has lost. Resolves to undefined if that fails, for example because the players use
 * other rules than the server. A replay takes up to a second, so it runs in a child process, one at a time: the frames
 * of other matches must not be late.
 */
export function judge(record: MatchRecord, rules: string): Promise<Verdict | undefined> {
  const verdict = last.then(
    () =>
      new Promise<Verdict | undefined>((done) => {
        const child = fork('judgeWorker.ts', { cwd, execArgv: ['--import', 'tsx'], timeout: LONGEST });
        child.once('message', (it) => done(it as Verdict));
        for (const end of ['error', 'exit']) child.once(end, () => done(undefined));
        child.send({ record, rules });
      }),
  );
  last = verdict;
  return verdict;
}
