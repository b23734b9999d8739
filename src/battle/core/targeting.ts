import { isWithin } from './geometry.ts';
import type { Battle, MapCell, Monster } from './model.ts';

export const isInRange = (cell: MapCell, monster: Monster): boolean => isWithin(monster, cell.px, cell.py, cell.range);

const canAimAt = (cell: MapCell, monster: Monster | undefined): monster is Monster =>
  monster !== undefined && !monster.die && isInRange(cell, monster);

/**
 * Returns the monster to aim at: the one that the player has tapped, otherwise the current target, otherwise the one
 * nearest to the end of its road. Monsters out of range are ignored.
 */
export function chooseTarget({ wave }: Battle, cell: MapCell): Monster | undefined {
  if (canAimAt(cell, wave.focusMonster)) return wave.focusMonster;
  if (canAimAt(cell, cell.target)) return cell.target;
  const monsters = wave.monstersJs;
  for (let i = 0; i < monsters.length; i++) if (canAimAt(cell, monsters[i])) return monsters[i];
  return undefined;
}
