import { custom, label, sprite } from '../engine/tree.ts';
import { MAIN } from '../ui/button.ts';
import { BuyButton } from '../ui/buyButton.ts';
import { ItemCell } from '../ui/itemCell.ts';
import { onPanel, Popup } from '../ui/popup.ts';
import { COLOUR, onPaper, TEXT } from '../ui/style.ts';
import { OldPrice } from './oldPrice.ts';

const SIZE = { width: 590, height: 610 };
const TOP = SIZE.height / 2;

/** Layout of the popup for an offer of the mystery shop: what the item is good for, its price and its usual price. */
export const mysteryOfferLayout = () =>
  onPanel(
    'popup',
    new Popup(SIZE),
    // Has the colour of the item's grade.
    sprite('band', 'ui/band-0', { y: TOP + 12, width: 430, height: 92 }),
    label('name', '', TEXT.title, { y: TOP + 22 }, { fitWidth: 310 }),
    custom('item', new ItemCell(138), { y: TOP - 126 }),
    label('count', '', onPaper(27, COLOUR.secondary), { y: TOP - 220 }),
    sprite('', 'ui/row', { y: TOP - 316, width: 514, height: 146 }),
    label('desc', '', { ...onPaper(25), lineHeight: 1.42 }, { y: TOP - 316 }, { maxWidth: 470 }),
    custom('oldPrice', new OldPrice(), { y: TOP - 422 }),
    custom('buyBtn', new BuyButton('diamond', '', MAIN), { y: TOP - 504 }),
  );
