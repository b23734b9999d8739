import type { PageIndex } from '../../contracts/shell.ts';
import { salaryCalls } from '../../core/salary.ts';
import { vipGiftWaits } from '../../core/vip.ts';
import { UNLOCK } from '../../data/board.ts';
import { PAGE } from '../../data/pages.ts';
import { Global, PlayerInfo, Stone } from '../../singletons.ts';

/** What waits on the other pages. */
export const PAGE_POINTS: Readonly<Partial<Record<PageIndex, () => boolean>>> = {
  [PAGE.ranking]: salaryCalls,
  [PAGE.trials]: () => Stone!.waits(),
  /** Gifts of the day: from the month cards where there are any, else draws and diamonds for videos. */
  [PAGE.store]() {
    const { bestStage, yk, onePaoTime, tenPaoTime, adDiamondTime } = PlayerInfo.userData;
    if (Global.payGame) return vipGiftWaits() || yk.have.some((held, card) => held && !yk.todyGet[card]);
    return bestStage + 1 >= UNLOCK.store && onePaoTime + tenPaoTime + adDiamondTime > 0;
  },
};
