import type { GameWindow } from '../../ui/gameWindow.ts';

export function giftWindow(_tab: 'levels' | 'season' = 'levels'): GameWindow | undefined {
  return undefined;
}
