import { custom, group, sprite } from '../engine/tree.ts';
import { BuyButton } from '../ui/buyButton.ts';
import { COLOUR, onColour } from '../ui/style.ts';
import { TickingText } from '../ui/tickingText.ts';
import { OfferGrid } from './offerGrid.ts';

const HEAD_HEIGHT = 80;
const ROWS = 3;
const GAP = 12;
/** Minimum and maximum height of a card. In between, the cards fill the page. */
const CARD = { min: 240, max: 372 };

/** Layout of the mystery shop: nine offers that can be bought once each, and the time until the next ones. */
export function mysteryLayout(height: number) {
  const card = Math.min(CARD.max, Math.max(CARD.min, (height - HEAD_HEIGHT - 8) / ROWS - GAP));
  const offers = new OfferGrid(9, 3, card, true);
  return group(
    'mysteryPage',
    {},
    sprite('', 'ui/counter', { x: -122, y: 6 - HEAD_HEIGHT / 2, width: 464, height: 58 }),
    sprite('', 'icon/clock', { x: -318, y: 6 - HEAD_HEIGHT / 2, scale: 0.9 }),
    custom('refreshTime', new TickingText(onColour(27, COLOUR.positiveOnDark)), { x: -108, y: 8 - HEAD_HEIGHT / 2 }),
    custom('refreshBtn', new BuyButton('diamond', '100 刷新', { width: 232, height: 76 }), {
      x: 238,
      y: 6 - HEAD_HEIGHT / 2,
    }),
    custom('offers', offers, { y: -HEAD_HEIGHT - offers.height / 2 }),
  );
}
