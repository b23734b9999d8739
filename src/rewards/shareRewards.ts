import { cannonId, FIRST_STAR } from '../core/cannonKinds.ts';
import { randomCannonType } from '../core/cannonRules.ts';
import { random } from '../core/chance.ts';
import { doubledOnBonusDays, type Gain, grant } from '../core/gains.ts';
import { hasClaimable, type RewardList } from '../core/rewardList.ts';
import { cannons } from '../data/gains.ts';
import { shareNeedNum } from '../data/quests.ts';
import { PlayerInfo } from '../singletons.ts';
import type { CellContent } from '../ui/itemCell.ts';
import { GOALS } from './invitedFriends.ts';

/** Level of the cannon for sharing the game. */
const DAILY_LEVEL = 10;
/** Levels of the star cannons for invited friends. */
const STAR_LEVELS = { from: FIRST_STAR, count: 6 };

/** Grants the cannon for sharing the game today. */
export function claimDailyShare(): Gain[] {
  const { userData } = PlayerInfo;
  if (!userData.todyShared || userData.todyShareGiftGet) return [];
  userData.todyShareGiftGet = true;
  PlayerInfo.saveUserData('userData');
  return grant([cannons(cannonId(randomCannonType(), DAILY_LEVEL), 1)]);
}

function starCannon(star: number): Gain {
  const level = STAR_LEVELS.from + Math.floor(STAR_LEVELS.count * random());
  return { kind: 'cannon', id: cannonId(randomCannonType(), level), num: 1, star };
}

/** Returns a placeholder for a cannon that is only drawn when claimed. `count` says what is certain about it. */
export const cannonPlaceholder = (lv: number, star: number, count: string): CellContent => ({
  piece: { type: 1, lv, star, d: undefined },
  count,
  bare: true,
});

/** Returns the number of friends who count for a goal, and whether it has been claimed. */
const recordOf = (at: number) => PlayerInfo.shareData[GOALS[at]] ?? { num: 0, done: 0 };

/** Goals that invited friends can reach. Each is rewarded once. */
export const goals: RewardList = {
  size: GOALS.length,
  title: (at) => shareNeedNum[GOALS[at]].desc,
  gifts(at) {
    const goal = shareNeedNum[GOALS[at]];
    return ['star' in goal ? starCannon(goal.star) : doubledOnBonusDays(goal.gain)];
  },
  placeholders(at) {
    const goal = shareNeedNum[GOALS[at]];
    return 'star' in goal ? [cannonPlaceholder(STAR_LEVELS.from, goal.star, `${goal.star}星炮`)] : undefined;
  },
  state(at) {
    const { num, done } = recordOf(at);
    if (done) return 'claimed';
    return num >= shareNeedNum[GOALS[at]].need ? 'claimable' : 'disabled';
  },
  progress(at) {
    const { need } = shareNeedNum[GOALS[at]];
    return [Math.min(recordOf(at).num, need), need];
  },
  markClaimed(at) {
    PlayerInfo.shareData[GOALS[at]].done = 1;
    PlayerInfo.saveUserData('shareData');
  },
};

/** Returns whether the player hasn't shared the game today, or has a goal to claim. */
export const hasSharingRedDot = (): boolean => !PlayerInfo.userData.todyShared || hasClaimable(goals);
