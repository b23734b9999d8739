import type { Battle, Monster } from './model.ts';

/** Degrees of a direction, counter-clockwise from the right. */
export const angleOf = (dx: number, dy: number): number => (Math.atan2(dy, dx) * 180) / Math.PI;

/** Whether a monster's body reaches into the circle. */
export function isWithin(monster: Monster, x: number, y: number, range: number): boolean {
  const dx = monster.x - x;
  const dy = monster.y - y;
  const reach = range + monster.volume;
  return dx * dx + dy * dy <= reach * reach;
}

/**
 * Runs the action on every living monster whose body reaches into the circle, but for one that may be named.
 * `using` is handed through, so that the action can be a plain function instead of a new closure at each hit.
 */
export function forOthersWithin<T = undefined>(
  battle: Battle,
  x: number,
  y: number,
  range: number,
  except: Monster | undefined,
  action: (monster: Monster, using: T) => void,
  using?: T,
): void {
  const monsters = battle.wave.monstersJs;
  for (let i = 0; i < monsters.length; i++) {
    const monster = monsters[i];
    if (monster !== except && !monster.die && isWithin(monster, x, y, range)) action(monster, using as T);
  }
}

/** Draws whether a hit is critical; a trial's monsters may cancel that. */
export function isCrit(battle: Battle, rate: number): boolean {
  if (!(battle.random() < rate)) return false;
  const cancelled = battle.fight?.traits.fangbao ?? 0;
  return !(cancelled > 0 && battle.random() < cancelled);
}
