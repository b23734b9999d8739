import { ZERO } from '../core/encoding.ts';
import { isOpen } from '../core/features.ts';
import { game, Main, PlayerInfo } from '../singletons.ts';
import { renewGoals } from './invitedFriends.ts';

/** Starts the next calendar if the last one is complete: 7 days for the first time, then always 30. */
function resetSignIn(): void {
  const { userData } = PlayerInfo;
  userData.todySigned = false;
  if (userData.signDay >= (userData.signFirstRound ? 7 : 30)) {
    userData.signFirstRound = false;
    userData.signDay = 0;
  }
}

/** Opens the sign-in calendar if the player hasn't signed in today. It can be turned off in the settings. */
export function offerSignIn(): void {
  const { userData, gameSet } = PlayerInfo;
  const offered = game.sign !== undefined || Main.isHavePop('sign');
  if (isOpen('signIn') && gameSet.b_sign && !userData.todySigned && !offered) Main.open('sign');
}

function resetSharing(): void {
  const { userData } = PlayerInfo;
  userData.todyShared = false;
  userData.todyShareGiftGet = false;
  renewGoals();
}

/** Resets the daily records of the rewards. */
export function newDay(): void {
  // Number of salaries that the player has claimed today.
  PlayerInfo.userData.rkmn = ZERO;
  resetSharing();
  resetSignIn();
}
