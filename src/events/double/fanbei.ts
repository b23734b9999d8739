import type { GameWindow } from '../../ui/gameWindow.ts';

export function fanbei(): GameWindow | undefined {
  return undefined;
}
