import type { GameWindow } from '../../ui/gameWindow.ts';
import type { MatchRecord } from '../core/entry.ts';
import type { Referee } from '../play/referee.ts';

/** Without a referee the match has been played: it is watched. */
export function zhandou(_record: MatchRecord, _referee?: Referee): GameWindow | undefined {
  return undefined;
}
