/*
 * Builds the node tree of the equipment window and names the parts that its owner fills in later;
 * it keeps no state itself. The panel for the worn and the selected piece comes from one function,
 * whose name prefix yields parts such as `wornCell` and `pickedCell`, so a renamed part must be
 * renamed in the owner too. Taps on a list cell go out through the `select` callback.
 */
import { ITEM } from '../data/itemIds.ts';
import { ScrollList } from '../engine/scroll.ts';
import { custom, group, label, sprite } from '../engine/tree.ts';
import { Button } from '../ui/button.ts';
import { Capsule } from '../ui/capsule.ts';
import { onPanel, Popup } from '../ui/popup.ts';
import { COLOUR, onColour, onPaper } from '../ui/style.ts';
import { GearCell, type GearLook } from './gearCell.ts';

interface ListedGear extends GearLook {
  /**
   * True for the selected piece, which the owner finds by identity, so a second piece with equal
   * values isn't marked as well.
   */
  chosen: boolean;
}

/** Details of a piece. The texts have the colour of its quality, so they need a dark background. */
const details = <Name extends string>(name: Name, x: number, caption: string, empty: string) =>
  group(
    '',
    { x, y: 274 },
    sprite('', 'ui/cell-empty', { width: 304, height: 296 }),
    custom('', new Capsule(caption, { width: 132 }), { y: 144 }),
    label(`${name}Empty`, empty, onColour(26, COLOUR.secondaryOnDark)),
    group(
      name,
      { active: false },
      custom(`${name}Cell`, new GearCell(ITEM.collar, 106), { x: -84, y: 62 }),
      label(`${name}Name`, '', onColour(27), { x: -18, y: 84 }, { align: 'left', fitWidth: 158 }),
      label(`${name}Rarity`, '', onColour(24), { x: -18, y: 44 }, { align: 'left' }),
      label(`${name}Effect`, '', onColour(25), { y: -30 }, { fitWidth: 276 }),
      label(`${name}Set`, '', onColour(24, COLOUR.gold), { y: -84 }, { fitWidth: 274 }),
    ),
  );

/** Equipment window: the equipped and the selected piece side by side, and below them all pieces in the bag. */
export const gearLayout = (select: (gear: ListedGear) => void) =>
  onPanel(
    'equipWindow',
    new Popup({ width: 690, height: 940, title: '宠物装备', tabs: ['项圈', '头盔', '手镯'] }),
    details('worn', -158, '佩戴中', '暂未佩戴装备'),
    details('picked', 158, '已选中', '暂未选中装备'),
    sprite('', 'ui/row', { y: -74, width: 624, height: 372 }),
    custom(
      'list',
      new ScrollList({
        width: 606,
        height: 350,
        rowHeight: 112,
        gap: 8,
        columns: 5,
        // The item id here is only a start value, since `fill` sets the real look. Five cells of
        // 108 take 540 of the list's width of 606.
        make: () => new GearCell(ITEM.collar, 108),
        fill(cell, gear: ListedGear) {
          cell.show(gear);
          // Set for unselected entries too, so that a cell filled again loses its earlier mark.
          cell.chosen = gear.chosen;
          // Hands over the entry itself, because the owner looks it up with `indexOf`. A copy
          // would give -1 and clear the selection.
          cell.tapped = () => select(gear);
        },
      }),
      { y: -74 },
    ),
    label('noGear', '暂无该部位装备\n外出游历有几率带回', onPaper(27, COLOUR.secondary), { y: -74, active: false }),
    label('count', '', onPaper(24, COLOUR.secondary), { y: -284 }),
    custom('recycleAllBtn', new Button('批量回收', { colour: 'blue', width: 190, height: 100 }), { x: -212, y: -368 }),
    custom('recycleBtn', new Button('回收', { colour: 'yellow', width: 170, height: 100 }), { x: -22, y: -368 }),
    custom('wearBtn', new Button('佩戴', { width: 230, height: 100, style: onColour(38) }), { x: 188, y: -368 }),
  );
