import type { GameWindow } from '../../ui/gameWindow.ts';

export function matchRules(_about: 'match' | 'season'): GameWindow | undefined {
  return undefined;
}
