import { PlayerInfo } from '../singletons.ts';

/**
 * A clock that is wrong for a moment must not cost what was reached: the record that a new period replaces is kept, and
 * comes back when its own period does.
 */
export function replace<T>(name: string, record: T, belongs: (it: T) => boolean, fresh: () => T): T {
  PlayerInfo.userData.earlier ??= {};
  const { earlier } = PlayerInfo.userData;
  const before = earlier[name] as T | undefined;
  earlier[name] = record;
  return before && belongs(before) ? before : fresh();
}
