import { mysteryPage } from './mysteryPage.ts';
import type { StorePage } from './storeTabs.ts';

export const mysteryTab: StorePage = {
  make: (height) => mysteryPage(height).node,
};
