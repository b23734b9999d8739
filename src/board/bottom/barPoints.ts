import type { PageIndex } from '../../contracts/shell.ts';
import { now } from '../../core/now.ts';
import { UNLOCK } from '../../data/board.ts';
import { PAGE } from '../../data/pages.ts';
import { Global, PlayerInfo, Stone } from '../../singletons.ts';

const SALARY = 8 * 60 * 60 * 1000;

/** What waits on the other pages. */
export const PAGE_POINTS: Readonly<Partial<Record<PageIndex, () => boolean>>> = {
  /** The salary of eight hours. */
  [PAGE.ranking]() {
    const { bestStage, rankMoneyTime } = PlayerInfo.userData;
    return bestStage + 1 >= UNLOCK.salary && rankMoneyTime !== undefined && now() - rankMoneyTime >= SALARY;
  },
  [PAGE.trials]: () => Stone!.waits(),
  /** Gifts of the day: from the month cards where there are any, else draws and diamonds for videos. */
  [PAGE.store]() {
    const { bestStage, yk, onePaoTime, tenPaoTime, adDiamondTime } = PlayerInfo.userData;
    if (Global.payGame) return yk.have.some((held, card) => held && !yk.todyGet[card]);
    return bestStage + 1 >= UNLOCK.store && onePaoTime + tenPaoTime + adDiamondTime > 0;
  },
};
