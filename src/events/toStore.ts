import type { StoreTab } from '../contracts/store.ts';
import { lockedText } from '../core/features.ts';
import { tip } from '../core/tip.ts';
import { game, Store } from '../singletons.ts';

const WINDOWS = ['mrhlNode', 'activityPage', 'activity'] as const;

/** Closes the event centre and the event windows above it, then calls `then`. */
export function closeEventCentre(then: () => void): void {
  const open = WINDOWS.flatMap((name) => game[name] ?? []);
  let left = open.length;
  for (const window of open) {
    window.close(() => {
      if (--left === 0) then();
    });
  }
}

/** Leaves the event centre for a page of the store. If the store is still locked, tells the player when it opens. */
export function toStore(tab: StoreTab): void {
  const locked = lockedText('store');
  if (locked) tip(locked);
  else closeEventCentre(() => Store?.show(tab));
}
