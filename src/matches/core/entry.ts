import type { Cell, RoadRecord } from '../../core/records.ts';
import { roadsFit, sameCell } from '../../core/roads.ts';
import { isRecord } from '../../core/shape.ts';
import { type MatchSetup, matchGround, matchRoads } from '../../data/matches.ts';
import { matchSkills, matchTechs } from '../../data/matchSkills.ts';
import type { MatchFrame, PlayerNumber } from './frame.ts';

/** What a player brings into a match. */
export interface Entry {
  name: string;
  map: { path: RoadRecord };
  pf: Readonly<Record<'bg' | 'road' | 'fk' | 'stone', number>>;
  /** Stars. */
  lv: number;
  skill: readonly number[];
  /** Technologies by slot, 0 in an empty one. */
  bd: readonly number[];
  /** Levels of the exclusive cannons that he fields. */
  zs: readonly number[];
  /** Helpers by slot, joined by "_". */
  zz: string;
}

/** Everything that makes a match what it was. */
export interface MatchRecord {
  /** Against the computer. Only written, as older games know such a record by it. */
  isDanji?: 1;
  /** How good the computer was. */
  hard?: number;
  rs: number;
  gameTimeLimit: number;
  monsterMax: number;
  monsterJGPer: number;
  bp1: number[];
  bp2: number[];
  boxConfig: Readonly<Record<number, { damage: number; Range: number; interval: number }>>;
  /** What it leaves out, is as usual. */
  monsterData: Partial<MatchSetup['monsterData']>;
  player1: Entry;
  player2: Entry;
  /** Whose record it is. */
  isPlayer1: boolean;
  packs: { data: MatchFrame }[];
  /** Who has given up or gone: no frame tells of that. */
  gone?: PlayerNumber;
}

export const SKILL_SLOTS = 4;
export const TECH_SLOTS = 6;
const SKINS = 5;
const MOST_STARS = 100_000;
const NAME_LENGTH = 12;
export const TOP_EXCLUSIVE = 11;

const whole = (value: unknown, most: number, least = 0): number => {
  const number = Math.floor(Number(value));
  return number >= least && number <= most ? number : least;
};

const isCell = (it: unknown): it is Cell => isRecord(it) && Number.isInteger(it.x) && Number.isInteger(it.y);
const isBlocked = (x: number, y: number): boolean =>
  !(x >= 0 && x < matchGround.col && y >= 0 && y < matchGround.row) ||
  matchGround.stoneList.some((stone) => sameCell(stone, { x, y }));

/** A road that monsters can walk; the usual one in place of any other. */
export function checkRoad(path: unknown): RoadRecord {
  const cells: unknown = isRecord(path) ? path.road1 : undefined;
  if (!Array.isArray(cells) || cells.length > matchGround.row * matchGround.col || !cells.every(isCell)) {
    return matchRoads[0];
  }
  const road1 = cells.map(({ x, y }) => ({ x, y }));
  const once = new Set(road1.map(({ x, y }) => 10 * x + y)).size === road1.length;
  const around = road1.every((cell) => !sameCell(cell, matchGround.start1));
  return once && around && roadsFit(matchGround, { road1 }, isBlocked) ? { road1 } : matchRoads[0];
}

function known(list: unknown, table: Readonly<Record<number, unknown>>, slots: number): number[] {
  const ids = Array.isArray(list) ? list.slice(0, slots).map(Number) : [];
  return ids.map((id, at) => (Object.hasOwn(table, id) && ids.indexOf(id) === at ? id : 0));
}

/** Of each slot; 0 for an empty one. */
const techsOf = (list: unknown): number[] => {
  const ids = known(list, matchTechs, TECH_SLOTS);
  return Array.from({ length: TECH_SLOTS }, (_, slot) => ids[slot] ?? 0);
};

export const helpersOf = (zz: unknown): number[] => techsOf(typeof zz === 'string' ? zz.split('_') : []);

/** Short, and nothing but what can be read. */
const plain = (name: unknown): string =>
  (typeof name === 'string' ? name : '')
    .replace(/[^\p{L}\p{N}\p{P} ]/gu, '')
    .trim()
    .slice(0, NAME_LENGTH);

/** The same entry with the usual thing wherever a part of it is wrong. Phones and server read them by this one rule. */
export function checkEntry(it: unknown, id = 0): Entry {
  const entry = isRecord(it) ? it : {};
  const { map, pf, lv, skill, bd, zs, zz } = entry;
  const skins = isRecord(pf) ? pf : {};
  const skin = (kind: string) => whole(skins[kind], SKINS - 1);
  const levels = Array.isArray(zs) ? zs : [];
  return {
    name: plain(entry.name) || `玩家${id}`,
    map: { path: checkRoad(isRecord(map) ? map.path : undefined) },
    pf: { bg: skin('bg'), road: skin('road'), fk: skin('fk'), stone: skin('stone') },
    lv: whole(lv, MOST_STARS, 1),
    skill: known(skill, matchSkills, SKILL_SLOTS).filter((id) => id > 0),
    bd: techsOf(bd),
    zs: [0, 1, 2, 3].map((at) => whole(levels[at], TOP_EXCLUSIVE)),
    zz: helpersOf(zz).join('_'),
  };
}
