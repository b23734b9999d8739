import type { PageIndex } from '../../contracts/shell.ts';
import { matchesCall } from '../../core/matchRewards.ts';
import { salaryCalls } from '../../core/salary.ts';
import { UNLOCK } from '../../data/board.ts';
import { PAGE } from '../../data/pages.ts';
import { PlayerInfo, Stone, Store } from '../../singletons.ts';

/** What waits on the other pages. */
export const PAGE_POINTS: Readonly<Partial<Record<PageIndex, () => boolean>>> = {
  [PAGE.ranking]: salaryCalls,
  [PAGE.trials]: () => Stone!.waits() || matchesCall(),
  [PAGE.store]: () => PlayerInfo.userData.bestStage + 1 >= UNLOCK.store && Store!.calls(),
};
