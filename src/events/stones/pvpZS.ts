import type { GameWindow } from '../../ui/gameWindow.ts';

export function pvpZS(): GameWindow | undefined {
  return undefined;
}

export function taluoOdds(): GameWindow | undefined {
  return undefined;
}
