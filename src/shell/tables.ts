import type { CannonRow, RuneRow } from '../contracts/services.ts';
import { cannonId, isStar, kindOf } from '../core/cannonKinds.ts';
import { decodeNum } from '../core/encoding.ts';
import type { StoneData } from '../core/records.ts';
import { paoType } from '../data/cannons.ts';
import { stoneType } from '../data/runes.ts';
import { PlayerInfo } from '../singletons.ts';

const CANNONS = new Map(paoType.map((row) => [Number(row.id), row]));

export const getAttrById = (id: number): CannonRow | undefined => CANNONS.get(id);

/** Returns the table rows of the twelve ordinary cannons of a type. */
export const getAttrListByType = (type: 1 | 2): CannonRow[] =>
  paoType.filter(({ id }) => {
    const kind = kindOf(Number(id));
    return kind.type === type && !isStar(kind.lv);
  });

/**
 * Returns the damage bonus of a level in percent. Levels count from 0. The bonus grows by 100 at every 50th level, and
 * by 200 at every 100th.
 */
export function getPaoLvDamage(level: number): number {
  const reached = level + 1;
  return 200 * Math.floor(reached / 100) + 100 * Math.floor((Math.floor(reached / 50) + 1) / 2);
}

/** Returns the research level of a kind of cannon, or -1 if the player has never owned one. */
export function getResearchLvById(type: number, level: number): number {
  const { research1, research2, research3 } = PlayerInfo.researchData;
  const kinds = isStar(level) ? research3 : type === 1 ? research1 : research2;
  const kind = kinds.find(({ id }) => id === cannonId(type, level));
  return kind ? decodeNum(kind.lv) : -1;
}

export const getStoneById = (id: number): StoneData['haveStone'][number] | undefined =>
  PlayerInfo.stoneData.haveStone.find((stone) => stone.id === id);

export const getStoneAttrById = (id: number): RuneRow | undefined => stoneType.find((row) => Number(row.id) === id);
