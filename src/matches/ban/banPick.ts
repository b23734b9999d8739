import type { GameWindow } from '../../ui/gameWindow.ts';
import type { Referee } from '../play/referee.ts';

export function banPick(_referee: Referee): GameWindow | undefined {
  return undefined;
}
