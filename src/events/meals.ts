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

/** Creates the meal event: two mealtimes a day, with one gift to claim during each. */
export function mealLadder({ gift = [], getTime1, getTime2 }: RunningEvent): RewardList {
  const meals = [getTime1, getTime2].map((times) => times?.map(secondsOf));
  const meal = (): number => {
    const time = timeOfDay();
    return meals.findIndex((times) => times && time >= times[0] && time <= times[1]);
  };
  const taken = (at: number): boolean => Boolean(PlayerInfo.userData.dayGift?.[at]);
  return {
    size: 1,
    title: () => '游戏吃饭两不误',
    gifts: () => gainsOf(gift),
    state() {
      const at = meal();
      return at >= 0 && !taken(at) ? 'take' : 'ask';
    },
    mark() {
      PlayerInfo.userData.dayGift ??= [];
      PlayerInfo.userData.dayGift[meal()] = 1;
    },
    why: () => (meal() >= 0 ? '该时间段已经领过' : '时间不符合条件'),
  };
}
