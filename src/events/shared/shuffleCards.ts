import { tween } from '../../engine/tween.ts';
import type { GiftCard } from './giftCard.ts';

/** Turns the cards face down, gathers them in the middle and moves them back, as if they were shuffled. */
export function shuffleCards(cards: readonly GiftCard[], done: () => void): void {
  let remaining = cards.length;
  for (const card of cards) {
    const { x, y, scaleX } = card;
    tween(card)
      .to(0.12, { scaleX: 0 })
      .call(() => {
        card.faceUp = false;
      })
      .to(0.12, { scaleX })
      .to(0.15, { x: 0, y: 0 }, 'quadInOut')
      .wait(0.05)
      .to(0.2, { x, y }, 'quadOut')
      .call(() => --remaining === 0 && done())
      .start();
  }
}
