import type { StoreTab } from '../contracts/store.ts';
import { game, Store } from '../singletons.ts';

const WINDOWS = ['mrhlNode', 'activityPage', 'activity'] as const;

/** Closes the event centre with all that lies over it. */
export function leaveCentre(then: () => void): void {
  const open = WINDOWS.flatMap((name) => game[name] ?? []);
  let left = open.length;
  for (const window of open) {
    window.close(() => {
      if (--left === 0) then();
    });
  }
}

export const toStore = (tab: StoreTab): void => leaveCentre(() => Store?.show(tab));
