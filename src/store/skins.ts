import { skinsPage } from './skinsPage.ts';
import type { StorePage } from './storeTabs.ts';

export const skinsTab: StorePage = {
  make: (height) => skinsPage(height).node,
};
