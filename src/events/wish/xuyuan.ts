import type { GameWindow } from '../../ui/gameWindow.ts';

export function xuyuan(): GameWindow | undefined {
  return undefined;
}

export function xyChoose(): GameWindow | undefined {
  return undefined;
}
