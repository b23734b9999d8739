import type { GameWindow } from '../../ui/gameWindow.ts';

export function activity(): GameWindow | undefined {
  return undefined;
}
