import { now } from '../core/now.ts';
import type { RewardList } from '../core/rewardList.ts';
import { PlayerInfo } from '../singletons.ts';
import { gainsOf } from './gifts.ts';
import { type RunningEvent, secondsOf } from './schedule.ts';

/** Returns the seconds since midnight in the player's time zone. */
function timeOfDay(): number {
  const date = new Date(now());
  return 3600 * date.getHours() + 60 * date.getMinutes() + date.getSeconds();
}

/** Creates the reward of the meal event, which can be claimed once during each of two mealtimes a day. */
export function mealRewards({ gift = [], getTime1, getTime2 }: RunningEvent): RewardList {
  const meals = [getTime1, getTime2].map((times) => times?.map(secondsOf));
  /** Returns the index of the current mealtime, or -1 between the mealtimes. */
  const currentMeal = (): number => {
    const time = timeOfDay();
    return meals.findIndex((times) => times && time >= times[0] && time <= times[1]);
  };
  const isClaimed = (meal: number): boolean => Boolean(PlayerInfo.userData.dayGift?.[meal]);
  return {
    size: 1,
    title: () => '游戏吃饭两不误',
    gifts: () => gainsOf(gift),
    state() {
      const meal = currentMeal();
      return meal >= 0 && !isClaimed(meal) ? 'claimable' : 'blocked';
    },
    markClaimed() {
      PlayerInfo.userData.dayGift ??= [];
      PlayerInfo.userData.dayGift[currentMeal()] = 1;
    },
    reason: () => (currentMeal() >= 0 ? '该时间段已经领过' : '时间不符合条件'),
  };
}
