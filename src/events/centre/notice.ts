import type { GameWindow } from '../../ui/gameWindow.ts';

export function noticeNode(): GameWindow | undefined {
  return undefined;
}
