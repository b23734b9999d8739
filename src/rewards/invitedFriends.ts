import { shareNeedNum } from '../data/quests.ts';
import { askOnce } from '../host/askOnce.ts';
import { type Friends, services } from '../host/services.ts';
import { PlayerInfo } from '../singletons.ts';

type Goal = keyof typeof shareNeedNum;
export const GOALS = Object.keys(shareNeedNum) as Goal[];

/** Goals for invited friends, and for friends who have passed stage 50, 100 and 300. */
const GOAL_GROUPS = ['s', 't50_', 't100_', 't300_'].map((group) => GOALS.filter((goal) => goal.startsWith(group)));

/** Resets a group of goals once all of them have been claimed. Friends who were already counted don't count again. */
export function renewGoals(): void {
  const { userData, shareData } = PlayerInfo;
  for (const [at, goals] of GOAL_GROUPS.entries()) {
    if (!goals.every((goal) => shareData[goal]?.done)) continue;
    userData.paidFriends[at] += shareNeedNum[goals.at(-1)!].need;
    for (const goal of goals) shareData[goal] = { num: 0, done: 0 };
  }
}

/** Updates the goals with the numbers of friends. The progress of a goal never decreases. */
function updateGoals({ came, past }: Friends): void {
  const { userData, shareData } = PlayerInfo;
  for (const [at, friends] of [came, past[50], past[100], past[300]].entries()) {
    if (!Number.isSafeInteger(friends)) continue;
    const unpaid = friends - userData.paidFriends[at];
    for (const goal of GOAL_GROUPS[at]) shareData[goal].num = Math.max(shareData[goal].num, unpaid);
  }
  PlayerInfo.saveUserData('shareData');
}

/** Asks the service how many invited friends have come, and how far they got. */
export function updateInvitedFriends(): void {
  const { id, openId } = PlayerInfo.userData;
  askOnce<Friends>(
    (answer) => services.getRequestShare({ id, openId }, answer),
    (friends) => friends?.past && updateGoals(friends),
  );
}
