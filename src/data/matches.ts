import type { MapGround } from '../battle/core/model.ts';
import type { Cell, RoadRecord } from '../core/records.ts';

/** What both phones and the server know of a match beforehand. */

const at = (text: string): Cell[] => text.split(' ').map(([x, y]) => ({ x: Number(x), y: Number(y) }));

/** Every player has the same ground; only his road is his own. */
export const matchGround: MapGround = {
  row: 6,
  col: 6,
  start1: { x: 0, y: 0 },
  end: { x: 5, y: 5 },
  stoneList: at('10 45'),
  stoneType: [1, 0],
};

/** Column and row of each cell after the start. The first one is the road of whoever never made his own. */
export const matchRoads: readonly RoadRecord[] = [
  '01 02 03 04 14 24 34 33 32 31 41 51 52 53 54 55',
  '01 02 12 22 23 24 34 44 54 55',
  '01 11 12 13 14 15 25 35 34 33 32 31 41 51 52 53 54 55',
  '01 02 03 04 05 15 25 35 34 33 32 31 30 40 50 51 52 53 54 55',
  '01 11 12 13 14 15 25 35 34 33 43 53 54 55',
  '01 02 12 13 14 15 25 35 34 33 32 42 52 53 54 55',
  '01 11 12 13 03 04 05 15 25 24 34 33 32 31 41 51 52 53 54 55',
  '01 11 12 13 03 04 05 15 25 24 34 33 32 42 52 53 54 55',
  '01 02 03 04 05 15 25 24 34 33 32 31 41 51 52 53 54 55',
].map((road) => ({ road1: at(road) }));

/** Crates in the road editor: for who opens it first, and of the default layout. */
export const firstCrates: readonly Cell[] = at('11 12 13 42 43');
export const defaultCrates: readonly Cell[] = at('11 12 13 42 43 44');

/** Cannons that can be drawn, in the order of the ban phase; bans name them by their place, from 1. */
export const matchKinds: readonly number[] = [113, 114, 115, 116, 117, 118, 213, 214, 215, 216, 217, 218];
/** They have to be won: dragon, turtle, phoenix, tiger. */
export const exclusiveKinds: readonly number[] = [121, 122, 221, 222];

/** Stones for them that each day gives for videos. */
export const STONE_VIDEOS = 5;

/** Reach in cells, interval in seconds. */
export interface MatchCannon {
  damage: number;
  Range: number;
  interval: number;
}

const cannon = (damage: number, Range: number, interval: number): MatchCannon => ({ damage, Range, interval });

/** How a match is set up; the server may send another set. */
export interface MatchSetup {
  timeLimit: number;
  monsterMax: number;
  /** From this share of it on the field warns. */
  monsterJGPer: number;
  /** Bans for each player. */
  bpNum: number;
  monsterData: { hp: number; speed: number; type: number; damage: number };
  boxConfig: Readonly<Record<number, MatchCannon>>;
}

export const matchSetup: MatchSetup = {
  timeLimit: 300,
  monsterMax: 120,
  monsterJGPer: 0.9,
  bpNum: 1,
  monsterData: { hp: 300, speed: 0.4, type: 0, damage: 10 },
  boxConfig: {
    113: cannon(100, 2, 1.2),
    114: cannon(120, 2, 1.2),
    115: cannon(50, 2, 1.5),
    116: cannon(100, 2, 1.2),
    117: cannon(100, 2, 1.2),
    118: cannon(80, 2, 1.5),
    213: cannon(40, 2, 1.5),
    214: cannon(150, 2, 1.2),
    215: cannon(75, 2, 1.5),
    216: cannon(100, 2, 1.2),
    217: cannon(130, 2, 1.2),
    218: cannon(80, 2, 1.5),
    121: cannon(200, 2, 1),
    122: cannon(0, 0, 1.6),
    221: cannon(70, 2, 1.6),
    222: cannon(0, 0, 1.5),
  },
};

/** Chance in a match is drawn from these in turn. */
export const matchSeeds: readonly number[] = [
  80, 69, 75, 52, 65, 86, 53, 55, 77, 54, 46, 85, 84, 63, 59, 88, 42, 82, 72, 44, 45, 78, 50, 58, 51, 66, 56, 68, 64,
  61, 41, 43, 40, 71, 60, 70, 73, 83, 81, 76, 48, 87, 49, 90, 57, 47, 74, 62, 79, 89, 67,
];

/** A rank is a number of stars, from 1 on. The highest tier has no divisions. */
interface Tier {
  name: string;
  divisions: readonly string[];
  stars: number;
}

const tier = (name: string, divisions: string, stars: number): Tier => ({
  name,
  divisions: divisions.split(' ').map((division) => name + division),
  stars,
});

const TIERS: readonly Tier[] = [
  tier('青铜', 'III II I', 3),
  tier('白银', 'IV III II I', 5),
  tier('铂金', 'V IV III II I', 5),
  tier('钻石', 'V IV III II I', 5),
  tier('大师', 'V IV III II I', 5),
];
export const KING_TIER = TIERS.length;

export interface MatchRank {
  name: string;
  /** Its place among all divisions, and that of its tier. */
  index: number;
  tier: number;
  /** Lit in its division; in the highest tier as many as there are. */
  stars: number;
}

export function rankOf(stars: number): MatchRank {
  let left = Math.max(1, stars);
  let index = 0;
  for (const [tier, { divisions, stars: each }] of TIERS.entries()) {
    for (const name of divisions) {
      if (left <= each) return { name, index, tier, stars: left };
      left -= each;
      index++;
    }
  }
  return { name: '王者', index, tier: KING_TIER, stars: left };
}

/** With its stars where they count without end. */
export const rankText = ({ name, tier, stars }: MatchRank): string => (tier === KING_TIER ? `${name}${stars}星` : name);
