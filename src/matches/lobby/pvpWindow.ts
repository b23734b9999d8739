import type { GameWindow } from '../../ui/gameWindow.ts';

export function pvpWindow(): GameWindow | undefined {
  return undefined;
}
