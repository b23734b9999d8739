import type { VisitedPlayer } from '../../contracts/rewards.ts';
import { shownBestStage } from '../../core/features.ts';
import { placeInMatches, ranks } from '../../core/matchRanks.ts';
import { percent } from '../../core/percent.ts';
import { playerName } from '../../core/playerName.ts';
import { tip } from '../../core/tip.ts';
import { BEST_IN_MATCHES, BEST_OF_AREA, NEIGHBOURS, NEIGHBOURS_FROM } from '../../data/ranks.ts';
import { after } from '../../engine/clock.ts';
import { askOnce, isCount } from '../../host/askOnce.ts';
import { type RankPlace, services } from '../../host/services.ts';
import { Global, PlayerInfo } from '../../singletons.ts';
import { isName } from '../invitations.ts';
import { rankRecord } from './rankRecord.ts';

/** A player in a ranking. */
export interface Ranked extends VisitedPlayer {
  /** Stars in matches. The ranking of matches is ordered by them. */
  stars?: number;
}

const AREA_ROWS = BEST_OF_AREA.length;
const NEAR_ROWS = NEIGHBOURS.length;

/** How fast the stages fall with the place, for places between and below the players of the tables. */
const STAGE_DECAY = 1.047;
const [, , , LAST_OF_AREA] = BEST_OF_AREA[AREA_ROWS - 1];
const [, , , LAST_NEIGHBOUR] = NEIGHBOURS[NEAR_ROWS - 1];

/** Returns the best stage of the made-up player at a place. The real player isn't counted in these places. */
function stageAt(place: number): number {
  const known = BEST_OF_AREA[place - 1] ?? NEIGHBOURS[place - NEIGHBOURS_FROM];
  if (known) return known[3];
  const stage = Math.ceil(LAST_OF_AREA * (AREA_ROWS / place) ** STAGE_DECAY);
  return place > NEIGHBOURS_FROM ? Math.min(stage, LAST_NEIGHBOUR) : stage;
}

/** Returns the place for a best stage, ahead of all made-up players with the same stage. */
export function placeOf(stage: number): number {
  let place = 1;
  while (stageAt(place) > stage) place++;
  return place;
}

/** Returns the player's place: from the ranking service, or else estimated on the device. */
export const ownPlace = (): number => Global.meRank ?? placeOf(shownBestStage());

/** Timeout for the ranking service, in seconds. */
const SERVICE_TIMEOUT = 3;

/** Saves the player's area and tells them if it has changed. A service merges areas now and then. */
function saveArea(area: unknown, areaName: unknown): void {
  const { userData } = PlayerInfo;
  const name = isName(areaName) ? encodeURIComponent(areaName) : userData.areaName;
  const isNew = isCount(area, 0) && area !== userData.area;
  if (!isNew && name === userData.areaName) return;
  userData.areaName = name;
  if (isNew) {
    userData.area = area;
    tip(`账号已合并到${isName(areaName) ? areaName : `${area + 1}区`}`, { timeScale: 3 });
  }
  PlayerInfo.saveUserData('userData');
}

/** Sends the player's data to the ranking service. With `showTip`, tells the player their place. */
export function updateMyInfo(showTip: boolean): void {
  const stage = shownBestStage();
  const stopWaiting = askOnce<RankPlace>(
    // Test accounts don't belong in a ranking.
    (answer) => (Global.test ? answer() : services.rankUploadRecord(rankRecord(), answer)),
    (reply) => {
      if (isCount(reply?.place)) Global.meRank = reply.place;
      saveArea(reply?.area, reply?.areaName);
      if (!showTip) return;
      const place = ownPlace();
      // Without a valid number, count everybody who has cleared at least one stage.
      const players = isCount(reply?.players, place) ? reply.players : Math.max(place, placeOf(1));
      const passed = percent(1 - place / players, 1, Math.floor);
      tip(`通过第${stage}关，排名${place}，超过了${passed}的玩家`, { startY: 50, timeScale: 3, width: 680 });
    },
  );
  after(SERVICE_TIMEOUT, stopWaiting);
}

/**
 * Returns the made-up player at a place. The best are always the same; further down, the same few names surround the
 * player at every place. Their stage is that of the place `offset` further down.
 */
function builtInPlayer(place: number, offset: number): Ranked {
  const [name, id, vip] = BEST_OF_AREA[place - 1] ?? NEIGHBOURS.at((place - NEIGHBOURS_FROM) % NEAR_ROWS)!;
  return { name, id, vip, score: stageAt(place + offset), rank: place };
}

function ownRow(): Ranked {
  const { id, vip } = PlayerInfo.userData;
  const score = shownBestStage();
  return { name: playerName(), id, vip: vip.lv, score, rank: ownPlace(), own: true };
}

/** Returns rows of the ranking, with the player at their place. Limits the stages of the others to keep the order. */
function rowsFrom(first: number, count: number, me: Ranked, offset: number): Ranked[] {
  return Array.from({ length: count }, (_, at) => {
    const rank = first + at;
    if (rank === me.rank) return me;
    const isBefore = rank < me.rank;
    const other = builtInPlayer(isBefore ? rank : rank - 1, offset);
    return { ...other, rank, score: (isBefore ? Math.max : Math.min)(other.score, me.score) };
  });
}

/** Returns the number of rows above the player in the list of their neighbours. */
const rowsBefore = (me: Ranked): number => Math.min(me.rank - 1, NEAR_ROWS / 2);

/**
 * Returns the distance between the player's place in the built-in ranking and the one from the ranking service.
 * Shifting the stages of the others by it gives the player neighbours with similar stages.
 */
const stageOffset = (me: Ranked): number => Math.max(placeOf(me.score), rowsBefore(me) + 1) - me.rank;

/** Returns the best players of the player's area. */
export function bestOfArea(): Ranked[] {
  const me = ownRow();
  return rowsFrom(1, AREA_ROWS, me, Math.max(0, stageOffset(me)));
}

/** Returns the players around the player's own place. */
export function aroundMe(): Ranked[] {
  const me = ownRow();
  return rowsFrom(me.rank - rowsBefore(me), NEAR_ROWS, me, stageOffset(me));
}

/** Returns the best players in matches. The player is included if they have enough stars. */
export function bestInMatches(): Ranked[] {
  const others = BEST_IN_MATCHES.map(([name, id, vip, score, stars]) => ({ name, id, vip, score, stars }));
  const stars = ranks.stars();
  const place = placeInMatches(stars);
  const rows = place ? [...others.slice(0, place - 1), { ...ownRow(), stars }, ...others.slice(place - 1, -1)] : others;
  return rows.map((row, at) => ({ ...row, rank: at + 1 }));
}
