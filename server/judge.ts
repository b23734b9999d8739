import { fork } from 'node:child_process';
import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { MatchRecord } from '../src/matches/core/entry.ts';
import type { PlayerNumber } from '../src/matches/core/frame.ts';

/** Who has lost, or that nobody has yet. */
export type Verdict = PlayerNumber | 'open';

const LONGEST = 20_000;
const cwd = dirname(fileURLToPath(import.meta.url));

let last: Promise<unknown> = Promise.resolve();

/**
 * Steps a match and tells how it stands; nothing where that can't be found out, as by other rules than the server's. It
 * takes up to a second, and the frames of all other matches must not wait: it runs in a process of its own, one match
 * after the other.
 */
export function judge(record: MatchRecord, rules: string): Promise<Verdict | undefined> {
  const verdict = last.then(
    () =>
      new Promise<Verdict | undefined>((done) => {
        const child = fork('judging.ts', { cwd, execArgv: ['--import', 'tsx'], timeout: LONGEST });
        child.once('message', (it) => done(it as Verdict));
        for (const end of ['error', 'exit']) child.once(end, () => done(undefined));
        child.send({ record, rules });
      }),
  );
  last = verdict;
  return verdict;
}
