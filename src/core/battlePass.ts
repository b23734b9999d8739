import { ITEM } from '../data/itemIds.ts';
import { PlayerInfo } from '../singletons.ts';
import { spend } from './costs.ts';
import { isOpen } from './features.ts';

/** Told before somebody gets a card that the present season has no more use for. */
export const cardForLater = (): string | undefined =>
  PlayerInfo.userData.zhanling.jinJie === 1 ? '本期已进阶，下期可用' : undefined;

/** A card opens the advanced rewards for the rest of the season. */
export function advancePass(): boolean {
  const { zhanling } = PlayerInfo.userData;
  if (!isOpen('battlePass') || zhanling.jinJie === 1 || !spend({ kind: 'item', id: ITEM.passCard, num: 1 }))
    return false;
  zhanling.jinJie = 1;
  PlayerInfo.saveUserData('userData');
  return true;
}
