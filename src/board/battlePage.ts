import { group, own } from '../engine/tree.ts';
import { Counter } from '../ui/counter.ts';
import { RoundButton } from '../ui/roundButton.ts';
import { COLOUR } from '../ui/style.ts';

/**
 * The battle page: counters and stage strip above, the field, then the tabs and the merge grid. The rows are placed
 * by the height of the screen; everything in them counts from its row.
 */
export const battlePage = () =>
  group(
    'page',
    {},
    // The field and what lives on it.
    group('mapBgNode', {}),
    group('mapNode', {}, group('sideNode', {})),
    group(
      'topUiNode',
      {},
      group('stripNode', { y: -17 }),
      own('gold', new Counter('icon/gold', COLOUR.gold, 190), { x: -262, y: 45 }),
      own('diamond', new Counter('icon/diamond', COLOUR.diamond, 170), { x: -62, y: 45 }),
      own('setBtn', new RoundButton('icon/gear', { size: 76 }), { x: 330, y: 37 }),
    ),
    group('composeTable', {}),
    group('midUiNode', {}),
    // Round tools on both sides of the build button.
    group('toolNode', {}),
    /** Everything that flies over the page. */
    group('flyNode', {}),
  );

export type BattlePage = ReturnType<typeof battlePage>['parts'];

/** Heights of the rows on a screen of height H with the top inset T. */
export function rowHeights(H: number, T: number) {
  const extra = (H - 1334 - T) / 2;
  return {
    topUiNode: H / 2 - 87 - T,
    midUiNode: -H / 2 + 517 + extra / 2,
    composeTable: -H / 2 + 352 + extra / 2,
    mapNode: -H / 2 + 867 + extra,
    toolNode: -H / 2 + 172,
  };
}
