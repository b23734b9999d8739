import type { PageIndex } from '../../contracts/shell.ts';
import { isOpen } from '../../core/features.ts';
import { hasSalaryRedDot } from '../../core/salary.ts';
import { PAGE } from '../../data/pages.ts';
import { Store, Trials } from '../../singletons.ts';

/** Conditions for the red dots on the buttons of the other pages. */
export const PAGE_RED_DOTS: Readonly<Partial<Record<PageIndex, () => boolean>>> = {
  [PAGE.ranking]: hasSalaryRedDot,
  [PAGE.trials]: () => Trials!.hasRedDot(),
  [PAGE.store]: () => isOpen('store') && Store!.hasRedDot(),
};
