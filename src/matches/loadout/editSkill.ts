import type { GameWindow } from '../../ui/gameWindow.ts';

export function editSkill(_kind: 'skill' | 'tech'): GameWindow | undefined {
  return undefined;
}
