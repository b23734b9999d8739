import type { StoreTab } from '../contracts/store.ts';
import { lockedText } from '../core/features.ts';
import { tip } from '../core/tip.ts';
import { game, Store } from '../singletons.ts';

const WINDOWS = ['mrhlNode', 'activityPage', 'activity'] as const;

/** Closes the event centre and the event windows above it, then calls `done`. */
export function closeEventCentre(done: () => void): void {
  const open = WINDOWS.flatMap((name) => game[name] ?? []);
  let remaining = open.length;
  for (const window of open) {
    window.close(() => {
      if (--remaining === 0) done();
    });
  }
}

/** Leaves the event centre for a page of the store. If the store is still locked, tells the player when it opens. */
export function goToStore(tab: StoreTab): void {
  const locked = lockedText('store');
  if (locked) tip(locked);
  else closeEventCentre(() => Store?.show(tab));
}
