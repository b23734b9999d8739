import { marketPage } from './marketPage.ts';
import type { StorePage } from './storeTabs.ts';

export const marketTab: StorePage = {
  make: (height) => marketPage(height).node,
};
