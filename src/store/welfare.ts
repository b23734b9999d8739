import type { StorePage } from './storeTabs.ts';
import { welfarePage } from './welfarePage.ts';

export const welfareTab: StorePage = {
  make: (height) => welfarePage(height).node,
};
