import { conform, isRecord } from '../core/shape.ts';
import { PlayerInfo } from '../singletons.ts';

/**
 * A clock that is wrong for a moment must not cost what was reached: the record that a new period replaces is kept, and
 * comes back when its own period does.
 */
export function replace<T>(name: string, record: T, belongs: (it: T) => boolean, fresh: () => T): T {
  const { userData } = PlayerInfo;
  if (!isRecord(userData.earlier)) userData.earlier = {};
  const begun = fresh();
  const before = conform(begun, userData.earlier[name] ?? begun);
  userData.earlier[name] = record;
  return belongs(before) ? before : begun;
}
