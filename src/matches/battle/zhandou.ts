import type { GameWindow } from '../../ui/gameWindow.ts';
import type { MatchRecord } from '../core/entry.ts';
import type { Referee } from '../play/referee.ts';
import { liveBattle } from './liveBattle.ts';
import { replayBattle } from './replayBattle.ts';

/** Opens the battle screen. Without a referee, it replays a recorded match. */
export const zhandou = (record: MatchRecord, referee?: Referee): GameWindow | undefined =>
  referee ? liveBattle(record, referee) : replayBattle(record);
