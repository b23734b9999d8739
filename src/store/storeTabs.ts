import type { StoreTab } from '../contracts/store.ts';
import { hasVipGift } from '../core/vip.ts';
import type { Node } from '../engine/node.ts';
import { marketTab } from './market.ts';
import { mysteryTab } from './mystery.ts';
import { skinsTab } from './skins.ts';
import { welfareTab } from './welfare.ts';

/** One of the store's pages. */
export interface StorePage {
  /** Creates the page for a height: when it is first shown, and after a screen change. It updates itself. */
  make(height: number): Node;
  /** Returns whether the page has something for free at the moment. */
  hasRedDot?(): boolean;
}

export const TABS: Readonly<Record<StoreTab, StorePage>> = {
  mystery: mysteryTab,
  market: marketTab,
  welfare: welfareTab,
  skins: skinsTab,
};

/** Returns whether the store has something for free at the moment. */
export const hasStoreRedDot = (): boolean => hasVipGift() || Object.values(TABS).some(({ hasRedDot }) => hasRedDot?.());
