import type { Visited } from '../../contracts/rewards.ts';
import { shownStage } from '../../core/features.ts';
import { placeInMatches, ranks } from '../../core/matchRanks.ts';
import { ownName } from '../../core/ownName.ts';
import { percent } from '../../core/percent.ts';
import { tip } from '../../core/tip.ts';
import { BEST_IN_MATCHES, BEST_OF_AREA, NEIGHBOURS, NEIGHBOURS_FROM } from '../../data/ranks.ts';
import { after } from '../../engine/clock.ts';
import { asked, isCount } from '../../host/asked.ts';
import { type RankPlace, services } from '../../host/services.ts';
import { Global, Main, PlayerInfo } from '../../singletons.ts';
import { isName } from '../shareVisit.ts';
import { rankRecord } from './rankRecord.ts';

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

/** Where this player stands: a service knows better than the device. */
export const ownPlace = (): number => Global.meRank ?? placeOf(shownStage());

/** Seconds that a ranking may take to answer. */
const PATIENCE = 3;

/** Areas are merged now and then, and the player hears which one is his. */
function enterArea(area: unknown, areaName: unknown): void {
  const { userData } = PlayerInfo;
  const name = isName(areaName) ? encodeURIComponent(areaName) : userData.areaName;
  const isNew = isCount(area, 0) && area !== userData.area;
  if (!isNew && name === userData.areaName) return;
  userData.areaName = name;
  if (isNew) {
    userData.area = area;
    tip(`账号已合并到${isName(areaName) ? areaName : `${area + 1}区`}`, 3);
  }
  PlayerInfo.saveUserData('userData');
}

export function updateMyInfo(showTip: boolean): void {
  const stage = shownStage();
  const giveUp = asked<RankPlace>(
    // Test accounts belong in no ranking.
    (answer) => (Global.test ? answer() : services.rankUploadRecord(rankRecord(), answer)),
    (told) => {
      if (isCount(told?.place)) Global.meRank = told.place;
      enterArea(told?.area, told?.areaName);
      if (!showTip) return;
      const place = ownPlace();
      // Whoever has cleared a stage at all is counted.
      const players = isCount(told?.players, place) ? told.players : Math.max(place, placeOf(1));
      const passed = percent(1 - place / players, 1, Math.floor);
      Main.showFlowTip(`通过第${stage}关，排名${place}，超过了${passed}的玩家`, undefined, 50, 200, 3, 680);
    },
  );
  after(PATIENCE, giveUp);
}

/** The best are always the same; further down, the player's neighbours climb along with him. */
function rival(place: number, further: number): Ranked {
  const [name, id, vip] = BEST_OF_AREA[place - 1] ?? NEIGHBOURS.at((place - NEIGHBOURS_FROM) % NEAR_ROWS)!;
  return { name, id, vip, score: stageAt(place + further), rank: place };
}

function self(): Ranked {
  const { id, vip } = PlayerInfo.userData;
  const score = shownStage();
  return { name: ownName(), id, vip: vip.lv, score, rank: ownPlace(), own: true };
}

/**
 * The player pushes everybody behind him down by one. Where a service has placed him, the others have come as far
 * as those `further` down on the device, and none of them has come less far than somebody behind him.
 */
function rowsFrom(first: number, count: number, me: Ranked, further = 0): Ranked[] {
  return Array.from({ length: count }, (_, at) => {
    const rank = first + at;
    if (rank === me.rank) return me;
    const isBefore = rank < me.rank;
    const other = rival(isBefore ? rank : rank - 1, further);
    return { ...other, rank, score: (isBefore ? Math.max : Math.min)(other.score, me.score) };
  });
}

const rowsBefore = (me: Ranked): number => Math.min(me.rank - 1, NEAR_ROWS / 2);

const furtherBy = (me: Ranked): number => Math.max(placeOf(me.score), rowsBefore(me) + 1) - me.rank;

export function bestOfArea(): Ranked[] {
  const me = self();
  return rowsFrom(1, AREA_ROWS, me, Math.max(0, furtherBy(me)));
}

export function aroundMe(): Ranked[] {
  const me = self();
  return rowsFrom(me.rank - rowsBefore(me), NEAR_ROWS, me, furtherBy(me));
}

/** Only the best are placed: the player too, once he is one of them. */
export function bestInMatches(): Ranked[] {
  const others = BEST_IN_MATCHES.map(([name, id, vip, score, stars]) => ({ name, id, vip, score, stars }));
  const stars = ranks.stars();
  const place = placeInMatches(stars);
  const rows = place ? [...others.slice(0, place - 1), { ...self(), stars }, ...others.slice(place - 1, -1)] : others;
  return rows.map((row, at) => ({ ...row, rank: at + 1 }));
}
