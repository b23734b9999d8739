import { isVipShown } from '../../core/vip.ts';
import type { BattlePage } from '../battlePage.ts';
import { FieldButton } from './fieldButton.ts';

/** Shows the buttons of all unlocked features. */
export function showOpened(page: BattlePage): void {
  for (const part of Object.values(page)) if (part instanceof FieldButton) part.showOpened();
  page.vipLevelBtn.active = isVipShown();
  page.leftMenu.arrange();
}

/** First map whose field leaves less space for the buttons at its sides. */
const WIDE_FIELD = 2;

/** Adapts the buttons beside the field to its width. */
export function placeSides({ sideNode, packBtn }: BattlePage, mapIndex: number): void {
  const wide = mapIndex >= WIDE_FIELD;
  for (const button of sideNode.children) if (button instanceof FieldButton) button.fitBeside(wide);
  // The countdown is wider than the small button.
  packBtn.badge.x = wide ? -14 : 0;
}
