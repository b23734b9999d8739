import { custom, group, label, sprite } from '../../engine/tree.ts';
import { Button, MAIN } from '../../ui/button.ts';
import { DayCell } from '../../ui/dayCell.ts';
import { ItemCell } from '../../ui/itemCell.ts';
import { NodeGrid } from '../../ui/nodeGrid.ts';
import { onPanel, Popup } from '../../ui/popup.ts';
import { COLOUR, onColour, onPaper } from '../../ui/style.ts';
import { DAYS, FULL_BAR_YUAN } from './luxuryRules.ts';

const CELL = { width: 118, height: 146, stepX: 126, stepY: 154 };

/** Length of the full progress bar. */
export const BAR_WIDTH = 348;
const BAR_X = 56;
const placeOf = (yuan: number) => (BAR_WIDTH * yuan) / FULL_BAR_YUAN - BAR_WIDTH / 2;

const days = () => new NodeGrid(DAYS, 5, [CELL.stepX, CELL.stepY], () => new DayCell(CELL.width, CELL.height));

/**
 * A gift for paying this amount in one day, above its mark on the bar. The gold card behind it shows while it can be
 * claimed.
 */
const largePaymentGift = <Name extends string>(name: Name, yuan: number) =>
  group(
    '',
    { x: BAR_X + placeOf(yuan) },
    sprite(`${name}Card`, 'ui/card-gold', { y: 76, width: 122, height: 122, active: false }),
    custom(name, new ItemCell(100), { y: 76 }),
    label('', `${yuan}元豪礼`, onPaper(26), { y: -40 }),
  );

/**
 * Layout of the daily luxury gift: 20 gifts, one for each day with a payment, and 2 extra gifts for large payments in
 * one day.
 */
export const luxuryGiftLayout = () => {
  const popup = new Popup({ width: 690, height: 1124, title: '每日豪礼', cross: false, dim: 222 });
  return onPanel(
    'mrhlNode',
    popup,
    custom('itemsNode', days(), { y: 198 }),
    label('rule', '', onPaper(25, COLOUR.secondary), { y: -136 }),
    group(
      'bottomItems',
      { y: -302 },
      sprite('', 'ui/row', { y: 38, width: 618, height: 212 }),
      label('', '今日充值', onPaper(26), { x: -222, y: 22 }),
      label('paid', '0元', onPaper(36, COLOUR.emphasis), { x: -222, y: -14 }, { fitWidth: 130 }),
      sprite('', 'ui/bar', { x: BAR_X, width: BAR_WIDTH + 8, height: 34 }),
      sprite('bar', 'ui/bar-yellow', { x: BAR_X - BAR_WIDTH / 2, anchorX: 0, width: 0, height: 26 }),
      largePaymentGift('item20', 68),
      largePaymentGift('item21', 128),
    ),
    custom('payBtn', new Button('前往充值', { colour: 'blue', ...MAIN }), { y: -446 }),
    label('closeLb', '点此关闭', onColour(28, COLOUR.gold), { y: -popup.height / 2 - 40 }),
  );
};
