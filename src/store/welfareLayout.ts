import { custom, group } from '../engine/tree.ts';
import { PieceView } from '../ui/pieceView.ts';
import { Sections } from '../ui/sections.ts';
import { COLOUR, onPaper } from '../ui/style.ts';
import { TickingText } from '../ui/tickingText.ts';
import { ExchangeList } from './exchangeRow.ts';
import { OfferGrid, PAGE_WIDTH } from './offerGrid.ts';
import { Section } from './section.ts';

/** Minimum and maximum height of a card, which grows with the screen. */
const CARD = { min: 284, max: 370 };
/** Cannons on the cards for one and for ten draws: type, level, x, y and scale. The best one is in front. */
const DRAWN = {
  one: [[1, 10, 0, 2, 1.05]],
  ten: [
    [2, 10, -86, 4, 0.84],
    [1, 9, 86, 4, 0.84],
    [1, 12, 0, 2, 1.12],
  ],
} as const;

/** Layout of the welfare page: cannon draws, month cards, packs, and the exchange of points. */
export function welfareLayout(height: number) {
  const card = Math.min(CARD.max, Math.max(CARD.min, 0.32 * height));
  const draws = new OfferGrid(2, 2, card);
  for (const [at, cannons] of [DRAWN.one, DRAWN.ten].entries()) {
    for (const [type, lv, x, y, scale] of cannons) {
      const cannon = draws.cards[at].stage.add(new PieceView());
      cannon.show({ type, lv, star: 0, d: undefined });
      cannon.place(x, y);
      cannon.scale = scale;
      // Hide the numbers of cannons that are partly covered by another one.
      cannon.badge.active = scale > 1;
    }
  }
  /** Countdown to the next free draw, in the place of the first card's note. */
  const freeIn = draws.cards[0].add(new TickingText(onPaper(22, COLOUR.secondary)));
  freeIn.y = 106 - card / 2;
  const parts = {
    draws,
    monthCards: new OfferGrid(2, 2, card),
    packs: new OfferGrid(2, 2, card),
    exchange: new Section('积分兑换', new ExchangeList(5)),
  };
  const page = new Sections(PAGE_WIDTH + 20, height, Object.values(parts));
  return { ...group('welfarePage', {}, custom('welfare', page, { y: -height / 2 })), sections: parts, freeIn };
}
