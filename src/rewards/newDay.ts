import { ZERO } from '../core/encoding.ts';
import { isOpen } from '../core/features.ts';
import { shareNeedNum } from '../data/quests.ts';
import { game, Main, PlayerInfo } from '../singletons.ts';

/** The first week comes once, then the calendar of 30 days again and again. */
function signIn(): void {
  const { userData } = PlayerInfo;
  userData.todySigned = false;
  if (userData.signDay >= (userData.signFirstRound ? 7 : 30)) {
    userData.signFirstRound = false;
    userData.signDay = 0;
  }
}

/** The calendar opens by itself, for whoever wants that. */
export function offerSignIn(): void {
  const { userData, gameSet } = PlayerInfo;
  const offered = game.sign !== undefined || Main.isHavePop('sign');
  if (isOpen('signIn') && gameSet.b_sign && !userData.todySigned && !offered) Main.open('sign');
}

const GOALS = Object.keys(shareNeedNum);
/** Friends invited, and friends past each of three stages. */
const GOAL_GROUPS = ['s', 't50_', 't100_', 't300_'].map((group) => GOALS.filter((goal) => goal.startsWith(group)));

/** Goals can be reached again when all of their group are done. */
function sharing(): void {
  const { userData, shareData } = PlayerInfo;
  userData.todyShared = false;
  userData.todyShareGiftGet = false;
  for (const goals of GOAL_GROUPS) {
    if (goals.every((goal) => shareData[goal]?.done)) for (const goal of goals) shareData[goal] = { num: 0, done: 0 };
  }
}

export function newDay(): void {
  PlayerInfo.userData.rkmn = ZERO;
  sharing();
  signIn();
}
