import type { ActivityCondition } from '../contracts/global.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { shownBestStage } from './features.ts';
import { now } from './now.ts';

const DAY = 24 * 3600 * 1000;
/** Days for players without a newcomer ranking: they count as old players. */
const LONG_AGO = 999;

/** Returns the days since the newcomer ranking began. */
function rankingDays(): number {
  const ranking = PlayerInfo.userData.rankActivity;
  Global.disDay ??= ranking ? Math.floor((now() - new Date(ranking.startTime).getTime()) / DAY) : LONG_AGO;
  return Global.disDay;
}

const VALUES: Record<string, () => number> = {
  stage: shownBestStage,
  vip: () => PlayerInfo.userData.vip.lv,
  serverStartDay: rankingDays,
};

const COMPARE: Record<string, (value: number, count: number) => boolean> = {
  '>=': (value, count) => value >= count,
  '<=': (value, count) => value <= count,
  '=': (value, count) => value === count,
  '!=': (value, count) => value !== count,
};

/** Returns whether the player meets a condition. Incomplete conditions and unknown comparisons count as met. */
export function checkCondition({ name, condition, count, mergetCondition }: ActivityCondition): boolean {
  if (!name || !condition || !mergetCondition || count === undefined) return true;
  return COMPARE[condition]?.(VALUES[name]?.() ?? 0, Number(count)) ?? true;
}

/** Checks conditions in order. A failed "and" ends it with false, a fulfilled "or" ends it with true. */
export function checkActivityOn(conditions: readonly ActivityCondition[] = []): boolean {
  let missed = false;
  for (const entry of conditions) {
    const { mergetCondition = 'and' } = entry;
    const passes = checkCondition({ ...entry, mergetCondition });
    if (mergetCondition === 'and') {
      if (!passes) return false;
    } else if (passes) return true;
    else missed = true;
  }
  return !missed;
}
