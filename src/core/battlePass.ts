import { ITEM } from '../data/itemIds.ts';
import { PlayerInfo } from '../singletons.ts';
import { spend } from './costs.ts';
import { isOpen } from './features.ts';

/** Returns a warning for players who get a pass card after they have already upgraded the current season. */
export const cardForLater = (): string | undefined =>
  PlayerInfo.userData.zhanling.jinJie === 1 ? '本期已进阶，下期可用' : undefined;

/** Uses a pass card to unlock the advanced rewards of this season. Returns false if that isn't possible. */
export function advancePass(): boolean {
  const { zhanling } = PlayerInfo.userData;
  if (!isOpen('battlePass') || zhanling.jinJie === 1 || !spend({ kind: 'item', id: ITEM.passCard, num: 1 }))
    return false;
  zhanling.jinJie = 1;
  PlayerInfo.saveUserData('userData');
  return true;
}
