import { matchLevel } from '../../core/matchLevel.ts';
import { ranks } from '../../core/matchRanks.ts';
import type { SkinKind } from '../../core/records.ts';
import { isRecord } from '../../core/shape.ts';
import { exclusiveKinds } from '../../data/matches.ts';
import { PlayerInfo } from '../../singletons.ts';
import { checkEntry, type Entry, helpersOf, TOP_EXCLUSIVE } from '../core/entry.ts';
import type { Challenger } from '../core/rival.ts';
import { lockOf, type SlotKind } from './slots.ts';

/** An exclusive cannon of the player, by its place from 1; level 0 while it is still to be won. */
export interface Exclusive {
  level: number;
  fights: boolean;
}

/** The dragon is everybody's from the start. */
const FIRST = { 1: '1_1', 2: 0, 3: 0, 4: 0 } as const;

export function exclusiveAt(place: number): Exclusive {
  const { zsD } = PlayerInfo.userData.pvpData;
  const stored: unknown = (isRecord(zsD) ? zsD : FIRST)[place as 1];
  const [level, fights] = typeof stored === 'string' ? stored.split('_').map(Number) : [0, 0];
  return { level: level >= 1 ? Math.min(TOP_EXCLUSIVE, Math.floor(level)) : 0, fights: level >= 1 && fights === 1 };
}

/** Levels of those that fight, 0 for the others. */
export const fielded = (): number[] =>
  exclusiveKinds.map((_, at) => {
    const { level, fights } = exclusiveAt(at + 1);
    return fights ? level : 0;
  });

/** Saves of the other edition know slots that are locked in this one. */
const unlocked = (kind: SlotKind, ids: readonly number[]): number[] =>
  ids.map((id, slot) => (lockOf(kind, slot) ? 0 : id));

/** What the player brings into his next match. */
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
