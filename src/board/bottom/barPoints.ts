/*
 * Pairs some pages with a check that runs anew at each call.
 */
import type { PageIndex } from '../../contracts/shell.ts';
import { salaryCalls } from '../../core/salary.ts';
import { UNLOCK } from '../../data/board.ts';
import { PAGE } from '../../data/pages.ts';
import { PlayerInfo, Store, Trials } from '../../singletons.ts';

/** What waits on the other pages. */
export const PAGE_POINTS: Readonly<Partial<Record<PageIndex, () => boolean>>> = {
  [PAGE.ranking]: salaryCalls,
  [PAGE.trials]: () => Trials!.calls(),
  // Below its unlock stage the store isn't asked, whatever waits there.
  [PAGE.store]: () => PlayerInfo.userData.bestStage + 1 >= UNLOCK.store && Store!.calls(),
};
