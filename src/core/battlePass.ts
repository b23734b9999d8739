import { PlayerInfo } from '../singletons.ts';
import { spend } from './costs.ts';

const CARD = 1017;

/** A card opens the advanced rewards for the rest of the season. */
export function advancePass(): boolean {
  const { zhanling } = PlayerInfo.userData;
  if (zhanling.jinJie === 1 || !spend({ kind: 'item', id: CARD, num: 1 })) return false;
  zhanling.jinJie = 1;
  PlayerInfo.saveUserData('userData');
  return true;
}
