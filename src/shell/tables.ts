import type { CannonRow, RuneRow } from '../contracts/services.ts';
import { decodeNum } from '../core/encoding.ts';
import { idOf, isStar, kindOf } from '../core/kinds.ts';
import type { StoneData } from '../core/records.ts';
import { paoType } from '../data/cannons.ts';
import { stoneType } from '../data/runes.ts';
import { PlayerInfo } from '../singletons.ts';

const CANNONS = new Map(paoType.map((row) => [Number(row.id), row]));

export const getAttrById = (id: number): CannonRow | undefined => CANNONS.get(id);

/** The twelve ordinary cannons of a type. */
export const getAttrListByType = (type: 1 | 2): CannonRow[] =>
  paoType.filter(({ id }) => {
    const kind = kindOf(Number(id));
    return kind.type === type && !isStar(kind.lv);
  });

/** Percent by which a growth level raises the damage: every 50th and every 100th level is a leap. */
export function getPaoLvDamage(level: number): number {
  const reached = level + 1;
  return 200 * Math.floor(reached / 100) + 100 * Math.floor((Math.floor(reached / 50) + 1) / 2);
}

/** -1 for a kind that the player hasn't met. */
export function getResearchLvById(type: number, level: number): number {
  const { research1, research2, research3 } = PlayerInfo.researchData;
  const kinds = isStar(level) ? research3 : type === 1 ? research1 : research2;
  const kind = kinds.find(({ id }) => id === idOf(type, level));
  return kind ? decodeNum(kind.lv) : -1;
}

export const getStoneById = (id: number): StoneData['haveStone'][number] | undefined =>
  PlayerInfo.stoneData.haveStone.find((stone) => stone.id === id);

export const getStoneAttrById = (id: number): RuneRow | undefined => stoneType.find((row) => Number(row.id) === id);
