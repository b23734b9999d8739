import type { Visited } from '../../contracts/rewards.ts';
import { shownStage } from '../../core/features.ts';
import { placeInMatches, ranks } from '../../core/matchRanks.ts';
import { ownName } from '../../core/ownName.ts';
import { percent } from '../../core/percent.ts';
import { BEST_IN_MATCHES, BEST_OF_AREA, NEIGHBOURS, NEIGHBOURS_FROM } from '../../data/ranks.ts';
import { Main, PlayerInfo } from '../../singletons.ts';

/** A row of a ranking. */
export interface Ranked extends Visited {
  /** Of the highest tier; players are ordered by them where they are told. */
  stars?: number;
}

const AREA_ROWS = BEST_OF_AREA.length;
const NEAR_ROWS = NEIGHBOURS.length;

/** Between and behind the known players the crowd grows about as fast as its stages fall. */
const FALL = 1.047;
const [, , , LAST_OF_AREA] = BEST_OF_AREA[AREA_ROWS - 1];
const [, , , LAST_NEIGHBOUR] = NEIGHBOURS[NEAR_ROWS - 1];

/** Best stage of the others, by their place among themselves. */
function stageAt(place: number): number {
  const known = BEST_OF_AREA[place - 1] ?? NEIGHBOURS[place - NEIGHBOURS_FROM];
  if (known) return known[3];
  const stage = Math.ceil(LAST_OF_AREA * (AREA_ROWS / place) ** FALL);
  return place > NEIGHBOURS_FROM ? Math.min(stage, LAST_NEIGHBOUR) : stage;
}

/** Where a player stands who has reached a stage: before all who came as far. */
export function placeOf(stage: number): number {
  let place = 1;
  while (stageAt(place) > stage) place++;
  return place;
}

/** Whoever has cleared a stage at all is counted. */
export function updateMyInfo(): void {
  const stage = shownStage();
  const place = placeOf(stage);
  const passed = percent(1 - place / placeOf(1), 1, Math.floor);
  Main.showFlowTip(`通过第${stage}关，排名${place}，超过了${passed}的玩家`, undefined, 50, 200, 3, 680);
}

/** The best are always the same; further down, the player's neighbours climb along with him. */
function rival(place: number): Ranked {
  const [name, id, vip] = BEST_OF_AREA[place - 1] ?? NEIGHBOURS.at((place - NEIGHBOURS_FROM) % NEAR_ROWS)!;
  return { name, id, vip, score: stageAt(place), rank: place };
}

function self(): Ranked {
  const { id, vip } = PlayerInfo.userData;
  const score = shownStage();
  return { name: ownName(), id, vip: vip.lv, score, rank: placeOf(score), own: true };
}

/** The player pushes everybody behind him down by one. */
function rowsFrom(first: number, count: number, me: Ranked): Ranked[] {
  return Array.from({ length: count }, (_, at) => {
    const rank = first + at;
    return rank === me.rank ? me : { ...rival(rank < me.rank ? rank : rank - 1), rank };
  });
}

export const bestOfArea = (): Ranked[] => rowsFrom(1, AREA_ROWS, self());

export function aroundMe(): Ranked[] {
  const me = self();
  return rowsFrom(Math.max(1, me.rank - NEAR_ROWS / 2), NEAR_ROWS, me);
}

/** Only the best are placed: the player too, once he is one of them. */
export function bestInMatches(): Ranked[] {
  const others = BEST_IN_MATCHES.map(([name, id, vip, score, stars]) => ({ name, id, vip, score, stars }));
  const stars = ranks.stars();
  const place = placeInMatches(stars);
  const rows = place ? [...others.slice(0, place - 1), { ...self(), stars }, ...others.slice(place - 1, -1)] : others;
  return rows.map((row, at) => ({ ...row, rank: at + 1 }));
}
