import type { GameWindow } from '../../ui/gameWindow.ts';

export function editZS(): GameWindow | undefined {
  return undefined;
}
