import type { Battle, Monster } from './model.ts';

/** Returns the angle of a direction in degrees, counter-clockwise; 0 points right. */
export const angleOf = (dx: number, dy: number): number => (Math.atan2(dy, dx) * 180) / Math.PI;

/** Returns whether the monster's body overlaps the circle. */
export function isWithin(monster: Monster, x: number, y: number, range: number): boolean {
  const dx = monster.x - x;
  const dy = monster.y - y;
  const reach = range + monster.volume;
  return dx * dx + dy * dy <= reach * reach;
}

/**
 * Runs the action on every living monster whose body overlaps the circle, except one. `context` is passed on to the
 * action, so that callers can use a plain function instead of a new closure for each hit.
 */
export function forEachOtherWithin<T = undefined>(
  battle: Battle,
  x: number,
  y: number,
  range: number,
  except: Monster | undefined,
  action: (monster: Monster, context: T) => void,
  context?: T,
): void {
  const monsters = battle.wave.monstersJs;
  for (let i = 0; i < monsters.length; i++) {
    const monster = monsters[i];
    if (monster !== except && !monster.die && isWithin(monster, x, y, range)) action(monster, context as T);
  }
}
