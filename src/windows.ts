import { getNewPao } from './board/game/newKinds.ts';
import type { WindowKind } from './contracts/windows.ts';
import { getMoney } from './rewards/collect.ts';
import { getGiftItem } from './rewards/giftList.ts';
import { questNode } from './rewards/quests/questWindow.ts';
import { adFailTipNode } from './shell/dialogs/noVideo.ts';
import { yesOrNo } from './shell/dialogs/yesNo.ts';
import { goOn, unlock } from './shell/unlocks.ts';

/** Rooms that are still to be built: nothing shows, and what waits for it goes on. */
const later = (instead = () => {}): WindowKind => ({
  waits: true,
  make() {
    instead();
    return undefined;
  },
});

/** The hours away that are still to be paid for. */
const getOffLineMoney: WindowKind<[hours: number]> = {
  ...later(),
  again: ([waiting], [more]) => [waiting + more],
};

/** Every window of the game by the name under which all rooms open it, and under which it stands on `game` while open. */
export const WINDOWS = {
  adFailTipNode,
  getGiftItem,
  getMoney,
  getNewPao,
  questNode,
  unlock,
  yesOrNo,

  dieTip: later(),
  equipWindow: later(),
  getBossGift: later(goOn),
  getNewPlayerGift: later(),
  getOffLineMoney,
  pvpWindow: later(),
  sign: later(),
};
