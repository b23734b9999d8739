import type { GameWindow } from '../../ui/gameWindow.ts';

export function zhuanpan(): GameWindow | undefined {
  return undefined;
}

export function zhuanpanOdds(): GameWindow | undefined {
  return undefined;
}
