import type { StoreTab } from '../contracts/store.ts';
import { lockedText } from '../core/features.ts';
import { tip } from '../core/tip.ts';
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

/** Below its stage the buttons that lead there say so already. */
export function toStore(tab: StoreTab): void {
  const locked = lockedText('store');
  if (locked) tip(locked);
  else leaveCentre(() => Store?.show(tab));
}
