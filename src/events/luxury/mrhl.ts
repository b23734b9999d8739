import type { GameWindow } from '../../ui/gameWindow.ts';

export function mrhlNode(): GameWindow | undefined {
  return undefined;
}
