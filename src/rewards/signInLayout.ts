/*
 * Builds the two sign-in windows without reading any player data. The caller fills the cells and
 * sets the button's action through the named parts, so the names `day0` to `day6`, `list` and
 * `signBtn` must match those used in `signIn.ts`.
 */
import { ScrollList } from '../engine/scroll.ts';
import { custom, group, label } from '../engine/tree.ts';
import { Button, MAIN } from '../ui/button.ts';
import { type Day, DayCell } from '../ui/dayCell.ts';
import { onPanel, Popup } from '../ui/popup.ts';
import { COLOUR, onPaper } from '../ui/style.ts';

const CELL = { width: 146, height: 186, gap: 10 };

const day = <Name extends string>(name: Name, column: number, row: number, wide = false) => {
  const width = wide ? CELL.width * 2 + CELL.gap : CELL.width;
  // Centres four columns around 0: column 0 is at -234 and column 3 at 234. A wide cell moves
  // right by half its extra width, so `day6` in column 2 is at 78 + 78 = 156, the middle of
  // columns 2 and 3.
  const x = (column - 1.5) * (CELL.width + CELL.gap) + (width - CELL.width) / 2;
  return custom(name, new DayCell(width, CELL.height), { x, y: row ? -CELL.height / 2 - 6 : CELL.height / 2 + 6 });
};

/** Layout of the first calendar, with 7 days. The last day has a double cell. */
export const weekLayout = () => {
  const popup = new Popup({ width: 690, height: 706, title: '7日签到' });
  return onPanel(
    'bg7',
    popup,
    group(
      'days',
      { y: 84 },
      day('day0', 0, 0),
      day('day1', 1, 0),
      day('day2', 2, 0),
      day('day3', 3, 0),
      day('day4', 0, 1),
      day('day5', 1, 1),
      day('day6', 2, 1, true),
    ),
    label('tip', '完成所有签到后，次日会刷新成30日签到', onPaper(25, COLOUR.secondary), { y: -157 }),
    custom('signBtn', new Button('签到', MAIN), { y: -243 }),
  );
};

/** Layout of all later calendars, with 30 days. */
export const monthLayout = () => {
  const popup = new Popup({ width: 690, height: 1010, title: '30日签到' });
  // Five cells of 118 and four gaps of 10 fill the width of 630 exactly. Six rows for 30 days need
  // at least 972, more than the height of 724, so the list has to scroll.
  const list = new ScrollList({
    width: 630,
    height: 724,
    rowHeight: 162,
    gap: 10,
    columns: 5,
    make: () => new DayCell(118, 162),
    fill: (cell, item: Day) => cell.show(item),
  });
  return onPanel(
    'bg30',
    popup,
    custom('list', list, { y: 66 }),
    label('tip', '完成所有签到后，次日会重置', onPaper(25, COLOUR.secondary), { y: -324 }),
    custom('signBtn', new Button('签到', MAIN), { y: -410 }),
  );
};
