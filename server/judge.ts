import { fork } from 'node:child_process';
import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { MatchRecord } from '../src/matches/core/entry.ts';
import type { PlayerNumber } from '../src/matches/core/frame.ts';

/** Player who has lost, or `undecided` if the match isn't over yet. */
export type Verdict = PlayerNumber | 'undecided';

/** Maximum duration of a replay in milliseconds. */
const TIMEOUT = 20_000;
const cwd = dirname(fileURLToPath(import.meta.url));

let previous: Promise<unknown> = Promise.resolve();

/**
 * Replays a match to find out who has lost. Resolves to undefined if that fails, for example because the players use
 * other rules than the server. A replay takes up to a second, so it runs in a child process, one at a time: the frames
 * of other matches must not be late.
 */
export function judge(record: MatchRecord, rules: string): Promise<Verdict | undefined> {
  const verdict = previous.then(() => replayInChild(record, rules)).catch(() => undefined);
  previous = verdict;
  return verdict;
}

/** Rejects if the machine can't start another process. */
function replayInChild(record: MatchRecord, rules: string): Promise<Verdict | undefined> {
  return new Promise((resolve, reject) => {
    const child = fork('judgeWorker.ts', { cwd, execArgv: ['--import', 'tsx'] });
    const timeout = setTimeout(() => child.kill(), TIMEOUT);
    child.once('message', (verdict) => resolve(verdict as Verdict));
    // One failure can cause several errors.
    child.on('error', reject);
    child.once('close', () => {
      clearTimeout(timeout);
      resolve(undefined);
    });
    child.send({ record, rules });
  });
}
