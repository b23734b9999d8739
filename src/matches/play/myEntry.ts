import { matchLevel } from '../../core/matchLevel.ts';
import { ranks } from '../../core/matchRanks.ts';
import type { SkinKind } from '../../core/records.ts';
import { isRecord } from '../../core/shape.ts';
import { exclusiveKinds } from '../../data/matches.ts';
import { PlayerInfo } from '../../singletons.ts';
import type { PlayerProfile } from '../core/computerEntry.ts';
import { type Entry, helpersOf, MAX_EXCLUSIVE_LEVEL, sanitizeEntry } from '../core/entry.ts';
import { lockTextOf, type SlotKind } from './slots.ts';

/** State of an exclusive cannon. `level` is 0 until the player wins it. `inUse`: the player uses it in matches. */
export interface Exclusive {
  level: number;
  inUse: boolean;
}

/** Initial state: every player owns the dragon at level 1 and uses it. */
const INITIAL = { 1: '1_1', 2: 0, 3: 0, 4: 0 } as const;

/** Returns the player's exclusive cannon at a place from 1 to 4. */
export function exclusiveAt(place: number): Exclusive {
  const { zsD } = PlayerInfo.userData.pvpData;
  const stored: unknown = (isRecord(zsD) ? zsD : INITIAL)[place as 1];
  const [level, inUse] = typeof stored === 'string' ? stored.split('_').map(Number) : [0, 0];
  return { level: level >= 1 ? Math.min(MAX_EXCLUSIVE_LEVEL, Math.floor(level)) : 0, inUse: level >= 1 && inUse === 1 };
}

/** Returns the levels of the exclusive cannons in use, and 0 for the others. */
export const exclusivesInUse = (): number[] =>
  exclusiveKinds.map((_, index) => {
    const { level, inUse } = exclusiveAt(index + 1);
    return inUse ? level : 0;
  });

/** Empties locked slots. Saves from the other edition may have used them. */
const withoutLocked = (kind: SlotKind, ids: readonly number[]): number[] =>
  ids.map((id, slot) => (lockTextOf(kind, slot) ? 0 : id));

/** Returns the loadout for the player's next match. */
export function myEntry(): Entry {
  const { userData, boxData } = PlayerInfo;
  const { pvpData, pf, id } = userData;
  const skin = (kind: SkinKind): number => pf[kind].use;
  let name = '';
  try {
    name = decodeURIComponent(userData.userName ?? '');
  } catch {}
  return sanitizeEntry(
    {
      name,
      map: { path: boxData.pvpPath },
      pf: { bg: skin('bg'), road: skin('road'), fk: skin('fk'), stone: skin('stone') },
      lv: ranks.stars(),
      skill: withoutLocked('skill', pvpData.skill),
      bd: withoutLocked('tech', pvpData.bd),
      zs: exclusivesInUse(),
      zz: withoutLocked('helper', helpersOf(pvpData.zz)).join('_'),
    },
    id,
  );
}

/** Returns what the strength of the computer opponent depends on. */
export const playerProfile = (): PlayerProfile => ({
  entry: myEntry(),
  level: matchLevel(),
  skills: PlayerInfo.userData.pvpData.skillHave.length,
});
