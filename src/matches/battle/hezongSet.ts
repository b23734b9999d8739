import type { GameWindow } from '../../ui/gameWindow.ts';
import type { Side } from '../core/side.ts';

export function hezongSet(_side: Side, _chosen: (one: number, two: number) => void): GameWindow | undefined {
  return undefined;
}
