import { encodeTagNum } from '../../core/encoding.ts';
import { type Gain, grant } from '../../core/gains.ts';
import { drawFragments } from '../../core/matchFragments.ts';
import { matchLevel } from '../../core/matchLevel.ts';
import { type LastSeason, ranks } from '../../core/matchRanks.ts';
import { claimedBoxCount, isSeasonPending, levelBoxCount } from '../../core/matchRewards.ts';
import { diamonds } from '../../data/gains.ts';
import { KING_TIER, rankOf } from '../../data/matches.ts';
import { seasonRewards } from '../../data/matchRewards.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import type { LevelBox } from './levelRow.ts';

/** Online time that each reward adds to the player's total, in seconds. */
const ONLINE_SECONDS = { box: 100, season: 300 } as const;

function countAndSave(seconds: number): void {
  PlayerInfo.userData.achievement.onLine += seconds;
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
}

/* Levels */

/** Every tenth level unlocks a slot. From the next level on, boxes have one more fragment. */
const SLOT_INTERVAL = 10;
/** Diamonds in a box for players who already have all skills and technologies. */
const SPARE_DIAMONDS = 500;

const fragmentsIn = (box: number): number => Math.floor(box / SLOT_INTERVAL) + 1;

function slotAt(level: number): string | undefined {
  if (level % SLOT_INTERVAL) return undefined;
  return level === 50 ? '解锁技能槽4' : `解锁科技槽${level / SLOT_INTERVAL}`;
}

export function boxList(): LevelBox[] {
  const taken = claimedBoxCount();
  const own = matchLevel();
  return Array.from({ length: levelBoxCount() }, (_, box) => {
    const level = box + 1;
    const state = box < taken ? 'taken' : level <= own ? 'ready' : 'later';
    return { level, fragments: fragmentsIn(box), slot: slotAt(level), state, isCurrent: level === own };
  });
}

/** Returns why a box can't be taken now, or undefined if it can. */
export function boxRefusal(box: number): string | undefined {
  const taken = claimedBoxCount();
  if (box < taken) return '该奖励已领过！';
  if (box > taken) return '请先领取前面的奖励';
  return box < Math.min(levelBoxCount(), matchLevel()) ? undefined : '未达到';
}

/** Gives the content of a box. Returns an empty list if it can't be taken. */
export function takeBox(box: number): Gain[] {
  if (boxRefusal(box)) return [];
  const fragments = drawFragments(fragmentsIn(box)).filter(({ kind }) => kind === 'item');
  PlayerInfo.userData.pvpData.lvGetedIndex = encodeTagNum('gi', box);
  countAndSave(fragments.length > 0 ? ONLINE_SECONDS.box : 0);
  return grant(fragments.length > 0 ? fragments : [diamonds(SPARE_DIAMONDS)]);
}

/* Seasons */

/** Places that get the best reward. */
const TOP_PLACES = 20;
/** Stars in the top tier that get the second best reward. */
const MANY_STARS = 25;

/** Returns the index of a season's reward in `seasonRewards`. */
export function rewardOf({ stars, place = Number.POSITIVE_INFINITY }: LastSeason): number {
  const rank = rankOf(stars);
  if (rank.tier < KING_TIER) return seasonRewards.findIndex(({ tier }) => tier === rank.tier);
  if (place <= TOP_PLACES) return 0;
  return rank.stars >= MANY_STARS ? 1 : 2;
}

export function lastRankText(last: LastSeason): string {
  if (rewardOf(last) === 0) return seasonRewards[0].name;
  const { name, stars } = rankOf(last.stars);
  return `${name}·${stars}星`;
}

/** Returns why the season's reward can't be taken now, or undefined if it can. */
export function seasonRefusal(): string | undefined {
  const last = ranks.last();
  if (!last) return '未到时间';
  if (last.claimed) return '您已领取过了';
  return isSeasonPending() ? '今日8:00后可领取' : undefined;
}

/** Gives the reward for the last season, but only once. */
export function takeSeason(): readonly Gain[] {
  const last = ranks.last();
  if (!last || seasonRefusal()) return [];
  ranks.claimed();
  countAndSave(ONLINE_SECONDS.season);
  return grant(seasonRewards[rewardOf(last)].gains);
}
