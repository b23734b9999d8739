import { getNewPao } from './board/game/newKinds.ts';
import type { Door, WindowKind } from './contracts/windows.ts';
import { tip } from './core/tip.ts';
import { getMoney } from './rewards/collect.ts';
import { getGiftItem } from './rewards/giftList.ts';
import { questNode } from './rewards/quests/questWindow.ts';
import { sharingWaits } from './rewards/sharing.ts';
import { achievementWaits } from './shell/achievements.ts';
import { adFailTipNode } from './shell/dialogs/noVideo.ts';
import { yesOrNo } from './shell/dialogs/yesNo.ts';
import { unlock } from './shell/unlocks.ts';
import { monsters } from './singletons.ts';

/* Rooms that are still to be built. */

/** Would come by itself: whatever waits for it goes on. */
const later = (instead = () => {}): WindowKind => ({
  waits: true,
  make() {
    instead();
    return undefined;
  },
});

/** Its door is there already. */
const behind = (door: Door, calls: () => boolean): WindowKind => ({
  door,
  calls,
  make() {
    tip('敬请期待');
    return undefined;
  },
});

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
  getBossGift: later(() => monsters.letGo('getBossGift')),
  getNewPlayerGift: later(),
  getOffLineMoney: later(),
  lianhuaNode: behind('lianhua', achievementWaits),
  pvpWindow: later(),
  shareNode: behind('share', sharingWaits),
  sign: later(),
};
