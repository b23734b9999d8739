import type { GameWindow } from '../../ui/gameWindow.ts';
import type { Match } from '../core/match.ts';
import type { MatchEnd } from '../play/referee.ts';
import type { Settled } from '../play/settle.ts';

/** How a match has ended, and what it has brought. */
export interface Outcome extends MatchEnd {
  match: Match;
  won: boolean;
  settled: Settled;
}

export function pvpEndGame(_outcome: Outcome): GameWindow | undefined {
  return undefined;
}
