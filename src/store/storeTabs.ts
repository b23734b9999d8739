import type { StoreTab } from '../contracts/store.ts';
import { vipGiftWaits } from '../core/vip.ts';
import type { Node } from '../engine/node.ts';
import { marketTab } from './market.ts';
import { mysteryTab } from './mystery.ts';
import { skinsTab } from './skins.ts';
import { welfareTab } from './welfare.ts';

/** A page of the store. */
export interface StorePage {
  /** Made when it first shows, to fill a height; anew when the screen has turned. It keeps itself right. */
  make(height: number): Node;
  /** Something costs nothing there at the moment. */
  calls?(): boolean;
}

export const TABS: Readonly<Record<StoreTab, StorePage>> = {
  mystery: mysteryTab,
  market: marketTab,
  welfare: welfareTab,
  skins: skinsTab,
};

/** Something in the store costs nothing at the moment. */
export const storeCalls = (): boolean => vipGiftWaits() || Object.values(TABS).some(({ calls }) => calls?.());
