import type { GameWindow } from '../../ui/gameWindow.ts';

export function editeMap(): GameWindow | undefined {
  return undefined;
}
