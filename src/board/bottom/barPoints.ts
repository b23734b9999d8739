import type { PageIndex } from '../../contracts/shell.ts';
import type { StoneData, UserData } from '../../core/records.ts';
import { UNLOCK } from '../../data/board.ts';
import { PAGE } from '../../data/pages.ts';

/** What waits on the other pages. */
interface Waiting {
  userData: UserData;
  stoneData: StoneData;
  payGame: boolean;
  now: number;
}

const SALARY = 8 * 60 * 60 * 1000;

/** A rune slot that is open and empty. */
const EMPTY = -3;

/** Why a page's button shows a red point. */
export const PAGE_POINTS: Readonly<Partial<Record<PageIndex, (it: Waiting) => boolean>>> = {
  /** The salary of eight hours. */
  [PAGE.ranking]: ({ userData: { bestStage, rankMoneyTime }, now }) =>
    bestStage + 1 >= UNLOCK.salary && rankMoneyTime !== undefined && now - rankMoneyTime >= SALARY,
  /** A place for a rune. */
  [PAGE.trials]: ({ userData: { bestStage }, stoneData }) =>
    bestStage + 1 >= UNLOCK.runes && stoneData.stoneUsed.flat().includes(EMPTY),
  /** Gifts of the day: from the month cards where there are any, else draws and diamonds for videos. */
  [PAGE.store]: ({ userData: { bestStage, yk, onePaoTime, tenPaoTime, adDiamondTime }, payGame }) =>
    payGame
      ? yk.have.some((held, card) => held && !yk.todyGet[card])
      : bestStage + 1 >= UNLOCK.store && onePaoTime + tenPaoTime + adDiamondTime > 0,
};
