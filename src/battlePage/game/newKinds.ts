import { addKind, cannonId, isGod, isStar } from '../../core/cannonKinds.ts';
import { doubledOnBonusDays } from '../../core/gains.ts';
import { oweReward } from '../../core/owedRewards.ts';
import { Global, Main, PlayerInfo, Research } from '../../singletons.ts';

/** Returns the diamonds for the first cannon of a kind. */
function rewardFor(level: number): number {
  if (!Global.payGame || isGod(level)) return 50;
  return isStar(level) ? 30 : 10;
}

/**
 * Records that the player has owned this kind of cannon. If it is new, gives a reward, opens a popup and returns true.
 * `from` is the level of the cannons that were merged into it.
 */
export function checkIsNewPao(type: 1 | 2, level: number, from?: number): boolean {
  if (!addKind(PlayerInfo.researchData, type, level)) return false;
  Research?.updateMedal(type);
  PlayerInfo.saveUserData('researchData');
  const reward = doubledOnBonusDays({ kind: 'diamond', num: rewardFor(level) });
  Main.open('getNewPao', cannonId(type, level), reward, oweReward([reward]), from && cannonId(type, from));
  return true;
}
