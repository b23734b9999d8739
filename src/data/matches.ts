import type { MapGround } from '../battle/core/model.ts';
import type { Cell, RoadRecord } from '../core/records.ts';

/** Fixed values of matches, which are the same for both devices and the server. */

const at = (text: string): Cell[] => text.split(' ').map(([x, y]) => ({ x: Number(x), y: Number(y) }));

/** Battlefield of all players. Only the roads differ. */
export const matchGround: MapGround = {
  row: 6,
  col: 6,
  start1: { x: 0, y: 0 },
  end: { x: 5, y: 5 },
  stoneList: at('10 45'),
  stoneType: [1, 0],
};

/** Roads to choose from: column and row of each cell after the start. The first one is the default. */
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

/** Crates in the road editor: those of the tutorial, and the default ones. */
export const firstCrates: readonly Cell[] = at('11 12 13 42 43');
export const defaultCrates: readonly Cell[] = at('11 12 13 42 43 44');

/**
 * Cannons that can be drawn in a match, named after their effect. The order is that of the ban phase: bans contain the
 * position of a cannon, from 1.
 */
const DRAWN = {
  burst: 113,
  poison: 114,
  fire: 115,
  stun: 116,
  bossKiller: 117,
  slowAll: 118,
  splash: 213,
  slow: 214,
  lightning: 215,
  stunAll: 216,
  greatPoison: 217,
  bounce: 218,
} as const;
/** Cannons that the player has to earn first. */
const EXCLUSIVE = { dragon: 121, turtle: 122, phoenix: 221, tiger: 222 } as const;

export const CANNON = { ...DRAWN, ...EXCLUSIVE };
export const cannonsOf = (...names: (keyof typeof CANNON)[]): readonly number[] => names.map((name) => CANNON[name]);

export const matchKinds: readonly number[] = Object.values(DRAWN);
export const exclusiveKinds: readonly number[] = Object.values(EXCLUSIVE);
/** Cannons that never fire, but strengthen others. */
export const supportKinds = cannonsOf('turtle', 'tiger');

/** Number of stones for exclusive cannons that the player can get for videos each day. */
export const STONE_VIDEOS = 5;

/** Range in cells, interval in seconds. */
interface MatchCannon {
  damage: number;
  Range: number;
  interval: number;
}

const cannon = (damage: number, Range: number, interval: number): MatchCannon => ({ damage, Range, interval });

/** Default setup of a match. The server may send a different one. */
export interface MatchSetup {
  /** In seconds. */
  timeLimit: number;
  /** A player loses soon after more monsters than this are on their field. */
  monsterMax: number;
  /** Share of `monsterMax` from which the field shows a warning. */
  monsterJGPer: number;
  /** Number of bans for each player. */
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
    [CANNON.burst]: cannon(100, 2, 1.2),
    [CANNON.poison]: cannon(120, 2, 1.2),
    [CANNON.fire]: cannon(50, 2, 1.5),
    [CANNON.stun]: cannon(100, 2, 1.2),
    [CANNON.bossKiller]: cannon(100, 2, 1.2),
    [CANNON.slowAll]: cannon(80, 2, 1.5),
    [CANNON.splash]: cannon(40, 2, 1.5),
    [CANNON.slow]: cannon(150, 2, 1.2),
    [CANNON.lightning]: cannon(75, 2, 1.5),
    [CANNON.stunAll]: cannon(100, 2, 1.2),
    [CANNON.greatPoison]: cannon(130, 2, 1.2),
    [CANNON.bounce]: cannon(80, 2, 1.5),
    [CANNON.dragon]: cannon(200, 2, 1),
    [CANNON.turtle]: cannon(0, 0, 1.6),
    [CANNON.phoenix]: cannon(70, 2, 1.6),
    [CANNON.tiger]: cannon(0, 0, 1.5),
  },
};

/** Seeds for the random numbers of a match, used in turn. */
export const matchSeeds: readonly number[] = [
  80, 69, 75, 52, 65, 86, 53, 55, 77, 54, 46, 85, 84, 63, 59, 88, 42, 82, 72, 44, 45, 78, 50, 58, 51, 66, 56, 68, 64,
  61, 41, 43, 40, 71, 60, 70, 73, 83, 81, 76, 48, 87, 49, 90, 57, 47, 74, 62, 79, 89, 67,
];

/** Ranks are numbers of stars, from 1 on. The highest tier has no divisions. */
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
  /** Index among all divisions, and index of the tier. */
  index: number;
  tier: number;
  /** Stars within the division. In the highest tier there is no limit. */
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

/** Returns the name of a rank. In the highest tier it includes the stars. */
export const rankText = ({ name, tier, stars }: MatchRank): string => (tier === KING_TIER ? `${name}${stars}星` : name);
