import { ScrollList } from '../../engine/scroll.ts';
import { custom, group, label } from '../../engine/tree.ts';
import { CannonCell, type CannonLook } from '../../ui/cannonCell.ts';
import { SegmentedControl } from '../../ui/segmentedControl.ts';
import { onColour } from '../../ui/style.ts';
import { onTap } from '../../ui/tap.ts';

/** A cannon in the list. `ready` tells whether the player has everything for its next star. */
export interface ListedCannon extends CannonLook {
  ready: boolean;
}

const FILTERS = [
  '全部',
  { caption: '光明', icon: 'ui/type-0' },
  { caption: '暗影', icon: 'ui/type-1' },
  { caption: '神炮', icon: 'ui/type-2' },
  { caption: '魔炮', icon: 'ui/type-3' },
];

class ListCell<Cannon extends ListedCannon> extends CannonCell {
  cannon!: Cannon;
}

/** The list of star cannons with filter buttons above it. Origin: centre of the upper edge. */
export const cannonListLayout = <Cannon extends ListedCannon>(height: number, tapped: (cannon: Cannon) => void) =>
  group(
    'xjpWindow',
    {},
    custom('filters', new SegmentedControl(FILTERS, 700, 76), { y: -44 }),
    custom(
      'list',
      new ScrollList({
        width: 708,
        height: height - 96,
        rowHeight: 148,
        gap: 10,
        columns: 5,
        make() {
          const cell = new ListCell<Cannon>(134, 148);
          onTap(cell, () => tapped(cell.cannon));
          return cell;
        },
        fill(cell, cannon: Cannon) {
          cell.cannon = cannon;
          cell.show(cannon);
          cell.mark = cannon.ready ? 'ready' : '';
        },
      }),
      { y: -96 - (height - 96) / 2 },
    ),
    label('empty', '', onColour(30), { y: -height / 2 }),
  );
