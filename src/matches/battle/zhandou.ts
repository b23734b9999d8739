import type { GameWindow } from '../../ui/gameWindow.ts';
import type { MatchRecord } from '../core/entry.ts';
import type { Referee } from '../play/referee.ts';
import { liveBattle } from './liveBattle.ts';
import { replayBattle } from './replayBattle.ts';

/** Without a referee the match has been played: it is watched. */
export const zhandou = (record: MatchRecord, referee?: Referee): GameWindow | undefined =>
  referee ? liveBattle(record, referee) : replayBattle(record);
