import type { Cell, RoadRecord } from '../../core/records.ts';
import { areRoadsValid, sameCell } from '../../core/roads.ts';
import { isRecord } from '../../core/shape.ts';
import { type MatchSetup, matchGround, matchRoads } from '../../data/matches.ts';
import { matchSkills, matchTechs } from '../../data/matchSkills.ts';
import type { MatchFrame, PlayerNumber } from './frame.ts';

/** A player's loadout and appearance in a match. */
export interface Entry {
  name: string;
  map: { path: RoadRecord };
  /** Skins of the background, road, cells and stones. */
  pf: Readonly<Record<'bg' | 'road' | 'fk' | 'stone', number>>;
  /** Rank, as a number of stars. */
  lv: number;
  /** Skill ids. Empty slots are left out. */
  skill: readonly number[];
  /** Technology ids by slot, 0 for an empty slot. */
  bd: readonly number[];
  /** Levels of the dragon, turtle, phoenix and tiger, 0 for those that aren't used. */
  zs: readonly number[];
  /** Helper technologies by slot, joined by "_". */
  zz: string;
}

/** Everything that is needed to replay a match. */
export interface MatchRecord {
  /** Set for a match against the computer. */
  isDanji?: 1;
  /** Difficulty of the computer. */
  hard?: number;
  /** Index of the first random seed. */
  rs: number;
  gameTimeLimit: number;
  monsterMax: number;
  monsterJGPer: number;
  /** Banned cannons of player 1 and player 2. */
  bp1: number[];
  bp2: number[];
  boxConfig: Readonly<Record<number, { damage: number; Range: number; interval: number }>>;
  /** Overrides of the default monster values. */
  monsterData: Partial<MatchSetup['monsterData']>;
  player1: Entry;
  player2: Entry;
  /** Whether the player of this device is player 1. */
  isPlayer1: boolean;
  packs: { data: MatchFrame }[];
  /** Player who gave up or disconnected. The frames don't contain this. */
  gone?: PlayerNumber;
}

export const SKILL_SLOTS = 4;
export const TECH_SLOTS = 6;
const SKIN_COUNT = 5;
const MAX_STARS = 100_000;
const NAME_LENGTH = 12;
export const MAX_EXCLUSIVE_LEVEL = 11;

/** Returns the whole number, or the minimum if it is out of range. */
const wholeNumber = (value: unknown, max: number, min = 0): number => {
  const number = Math.floor(Number(value));
  return number >= min && number <= max ? number : min;
};

const isCell = (value: unknown): value is Cell =>
  isRecord(value) && Number.isInteger(value.x) && Number.isInteger(value.y);
const isBlocked = (x: number, y: number): boolean =>
  !(x >= 0 && x < matchGround.col && y >= 0 && y < matchGround.row) ||
  matchGround.stoneList.some((stone) => sameCell(stone, { x, y }));

/** Returns the road if monsters can walk along it, otherwise the default road. */
export function sanitizeRoad(path: unknown): RoadRecord {
  const cells: unknown = isRecord(path) ? path.road1 : undefined;
  if (!Array.isArray(cells) || cells.length > matchGround.row * matchGround.col || !cells.every(isCell)) {
    return matchRoads[0];
  }
  const road1 = cells.map(({ x, y }) => ({ x, y }));
  // This also excludes roads that return to the start, because it has only one free neighbour.
  const isWithoutLoops = new Set(road1.map(({ x, y }) => 10 * x + y)).size === road1.length;
  return isWithoutLoops && areRoadsValid(matchGround, { road1 }, isBlocked) ? { road1 } : matchRoads[0];
}

/** Returns the ids in their slots, with 0 for unknown and repeated ones. */
function validIds(list: unknown, table: Readonly<Record<number, unknown>>, slots: number): number[] {
  const ids = Array.isArray(list) ? list.slice(0, slots).map(Number) : [];
  return ids.map((id, index) => (Object.hasOwn(table, id) && ids.indexOf(id) === index ? id : 0));
}

/** Returns one technology id per slot, 0 for an empty slot. */
const techsOf = (list: unknown): number[] => {
  const ids = validIds(list, matchTechs, TECH_SLOTS);
  return Array.from({ length: TECH_SLOTS }, (_, slot) => ids[slot] ?? 0);
};

/** Returns the helper technology of each slot, 0 if there is none. */
export const helpersOf = (zz: unknown): number[] => techsOf(typeof zz === 'string' ? zz.split('_') : []);

/** Keeps only letters, digits, punctuation and spaces, and shortens the name. */
const sanitizeName = (name: unknown): string =>
  (typeof name === 'string' ? name : '')
    .replace(/[^\p{L}\p{N}\p{P} ]/gu, '')
    .trim()
    .slice(0, NAME_LENGTH);

/** Replaces every invalid part of an entry by its default. Devices and server must apply the same rules. */
export function sanitizeEntry(value: unknown, id = 0): Entry {
  const entry = isRecord(value) ? value : {};
  const { map, pf, lv, skill, bd, zs, zz } = entry;
  const skins = isRecord(pf) ? pf : {};
  const skin = (kind: string) => wholeNumber(skins[kind], SKIN_COUNT - 1);
  const levels = Array.isArray(zs) ? zs : [];
  return {
    name: sanitizeName(entry.name) || `玩家${id}`,
    map: { path: sanitizeRoad(isRecord(map) ? map.path : undefined) },
    pf: { bg: skin('bg'), road: skin('road'), fk: skin('fk'), stone: skin('stone') },
    lv: wholeNumber(lv, MAX_STARS, 1),
    skill: validIds(skill, matchSkills, SKILL_SLOTS).filter((id) => id > 0),
    bd: techsOf(bd),
    zs: [0, 1, 2, 3].map((index) => wholeNumber(levels[index], MAX_EXCLUSIVE_LEVEL)),
    zz: helpersOf(zz).join('_'),
  };
}
