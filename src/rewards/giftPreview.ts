import type { WindowKind } from '../contracts/windows.ts';
import type { Gain } from '../core/gains.ts';
import { ITEM } from '../data/itemIds.ts';
import { Main } from '../singletons.ts';
import { lookOf } from '../ui/gainLook.ts';
import { onTap } from '../ui/tap.ts';
import { giftPreviewLayout } from './giftPreviewLayout.ts';

const ITEMS = [
  { kind: 'item', id: ITEM.hammer, num: 45 },
  { kind: 'item', id: ITEM.goldDew, num: 35 },
  { kind: 'item', id: ITEM.silverDew, num: 25 },
  { kind: 'item', id: ITEM.goldenPill, num: 15 },
] as const satisfies Gain[];

/** Preview of a future gift. It grants nothing yet, and no button opens it. */
export const getTimeGift: WindowKind = {
  bundles: ['shared'],
  make() {
    const { node, parts } = giftPreviewLayout(ITEMS.map(lookOf));
    for (const [i, { id }] of ITEMS.entries()) onTap(parts.layoutNode.cells[i], () => Main.open('itemDetailsNode', id));
    return node;
  },
};
