import { vipShows } from '../../core/vip.ts';
import type { BattlePage } from '../battlePage.ts';
import { FieldButton } from './fieldButton.ts';

export function showOpened(page: BattlePage): void {
  for (const part of Object.values(page)) if (part instanceof FieldButton) part.showOpened();
  page.vipLevelBtn.active = vipShows();
  page.leftMenu.arrange();
}

/** From this field on there is less room at its sides. */
const WIDE_FIELD = 2;

export function placeSides({ sideNode, packBtn }: BattlePage, mapIndex: number): void {
  const wide = mapIndex >= WIDE_FIELD;
  for (const button of sideNode.children) if (button instanceof FieldButton) button.fitBeside(wide);
  // Its time is longer than the button is wide.
  packBtn.badge.x = wide ? -14 : 0;
}
