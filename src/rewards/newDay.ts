import { ZERO } from '../core/encoding.ts';
import { isOpen } from '../core/features.ts';
import { game, Main, PlayerInfo } from '../singletons.ts';
import { renewGoals } from './friends.ts';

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

function sharing(): void {
  const { userData } = PlayerInfo;
  userData.todyShared = false;
  userData.todyShareGiftGet = false;
  renewGoals();
}

export function newDay(): void {
  PlayerInfo.userData.rkmn = ZERO;
  sharing();
  signIn();
}
