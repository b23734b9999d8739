import type { StoreTab } from '../contracts/store.ts';
import { game, Store } from '../singletons.ts';

const WINDOWS = ['mrhlNode', 'activityPage', 'activity'] as const;

/** All that lies over the page makes way for the store. */
export function toStore(tab: StoreTab): void {
  const open = WINDOWS.flatMap((name) => game[name] ?? []);
  let left = open.length;
  for (const window of open) {
    window.close(() => {
      if (--left === 0) Store?.show(tab);
    });
  }
}
