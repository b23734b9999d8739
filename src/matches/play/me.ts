import { matchLevel } from '../../core/matchLevel.ts';
import { ranks } from '../../core/matchRanks.ts';
import type { SkinKind } from '../../core/records.ts';
import { isRecord } from '../../core/shape.ts';
import { exclusiveKinds } from '../../data/matches.ts';
import { PlayerInfo } from '../../singletons.ts';
import { checkEntry, type Entry, helpersOf, TOP_EXCLUSIVE } from '../core/entry.ts';
import type { Challenger } from '../core/rival.ts';
import { lockOf, type SlotKind } from './slots.ts';

/** State of an exclusive cannon. `level` is 0 until the player wins it. `fights`: the player uses it in matches. */
export interface Exclusive {
  level: number;
  fights: boolean;
}

/** Initial state: every player owns the dragon at level 1 and uses it. */
const FIRST = { 1: '1_1', 2: 0, 3: 0, 4: 0 } as const;

/** Returns the player's exclusive cannon at a place from 1 to 4. */
export function exclusiveAt(place: number): Exclusive {
  const { zsD } = PlayerInfo.userData.pvpData;
  const stored: unknown = (isRecord(zsD) ? zsD : FIRST)[place as 1];
  const [level, fights] = typeof stored === 'string' ? stored.split('_').map(Number) : [0, 0];
  return { level: level >= 1 ? Math.min(TOP_EXCLUSIVE, Math.floor(level)) : 0, fights: level >= 1 && fights === 1 };
}

/** Returns the levels of the exclusive cannons in use, and 0 for the others. */
export const fielded = (): number[] =>
  exclusiveKinds.map((_, at) => {
    const { level, fights } = exclusiveAt(at + 1);
    return fights ? level : 0;
  });

/** Empties locked slots. Saves from the other edition may have used them. */
const unlocked = (kind: SlotKind, ids: readonly number[]): number[] =>
  ids.map((id, slot) => (lockOf(kind, slot) ? 0 : id));

/** Returns the loadout for the player's next match. */
export function myEntry(): Entry {
  const { userData, boxData } = PlayerInfo;
  const { pvpData, pf, id } = userData;
  const skin = (kind: SkinKind): number => pf[kind].use;
  let name = '';
  try {
    name = decodeURIComponent(userData.userName ?? '');
  } catch {}
  return checkEntry(
    {
      name,
      map: { path: boxData.pvpPath },
      pf: { bg: skin('bg'), road: skin('road'), fk: skin('fk'), stone: skin('stone') },
      lv: ranks.stars(),
      skill: unlocked('skill', pvpData.skill),
      bd: unlocked('tech', pvpData.bd),
      zs: fielded(),
      zz: unlocked('helper', helpersOf(pvpData.zz)).join('_'),
    },
    id,
  );
}

export const challenger = (): Challenger => ({
  entry: myEntry(),
  level: matchLevel(),
  skills: PlayerInfo.userData.pvpData.skillHave.length,
});
