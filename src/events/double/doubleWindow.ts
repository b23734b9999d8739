import { random } from '../../core/chance.ts';
import { checkConnect } from '../../core/connection.ts';
import { NumMath } from '../../core/numMath.ts';
import { paidToday } from '../../core/purchases.ts';
import { pageTip, tip } from '../../core/tip.ts';
import { after } from '../../engine/clock.ts';
import { game, PlayerInfo } from '../../singletons.ts';
import type { Counter } from '../../ui/counter.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { Purse } from '../../ui/purse.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { arrangeEventWindow, eventWindowLayout } from '../shared/eventWindowLayout.ts';
import { type GiftCard, revealCards } from '../shared/giftCard.ts';
import { shuffleCards } from '../shared/shuffleCards.ts';
import {
  CURRENCIES,
  type Currency,
  type DrawResult,
  descriptionOf,
  draw,
  firstLayer,
  heldAmount,
  type Layer,
  layersOf,
  refusalOf,
} from './doubleDraws.ts';
import { arrangeDoublePage, barLength, doublePageLayout } from './doubleLayout.ts';
import { canDraw, doubleEvent, isDrawn, isUnlocked, LAYER_PAYMENTS } from './doubleRules.ts';

/** Card pictures by multiplier, lowest first. Higher multipliers have warmer colours. */
const FACES = [0, 1, 4, 3, 5];

/** Time after which the drawn card shows its face, in seconds. */
const REVEAL_DELAY = 0.4;

type Parts = ReturnType<typeof doublePageLayout>['parts'];

/** Updates the ladder for today's payments, and the draw button for the selected layer. */
function showLayers({ ladder, startBtn }: Parts, chosen: Layer): void {
  const paid = paidToday();
  const next = LAYER_PAYMENTS.findIndex((_, index) => !isUnlocked(index));
  for (const [index, layerButton] of ladder.layers.entries()) {
    layerButton.show({
      chosen: index === chosen.index,
      need: Math.max(0, LAYER_PAYMENTS[index] - paid),
      next: index === next,
      redDot: canDraw(index),
      drawn: isDrawn(index),
    });
  }
  ladder.bar.width = barLength(paid, LAYER_PAYMENTS);
  const { currency, cost } = chosen;
  const isDrawable = canDraw(chosen.index);
  startBtn.showPrice(currency, String(cost), isDrawable && heldAmount(currency) < cost);
  if (!isDrawable) startBtn.colour = 'grey';
}

/** The ladder and the cards: the player selects a layer, shuffles its cards and chooses one of them. */
class CardGame {
  readonly #window: GameWindow;
  readonly #parts: Parts;
  readonly #layers: readonly Layer[];
  #layer: Layer;
  /** Whether the cards lie face down and the player has to choose one. */
  #canChoose = false;

  constructor(window: GameWindow, parts: Parts, layers: readonly Layer[]) {
    this.#window = window;
    this.#parts = parts;
    this.#layers = layers;
    this.#layer = layers[firstLayer()];
    this.#selectLayer(this.#layer.index);
    watchRecords(
      window,
      () => PlayerInfo.revision,
      () => showLayers(parts, this.#layer),
    );
    for (const [index, layerButton] of parts.ladder.layers.entries()) {
      layerButton.tapped = () => {
        if (index !== this.#layer.index) this.#selectLayer(index);
      };
    }
    parts.startBtn.tapped = () => this.#startChoice();
    for (const card of parts.table.items) {
      card.tapped = () => {
        if (this.#canChoose && !checkConnect(true)) this.#drawCard(card);
      };
    }
  }

  #selectLayer(index: number): void {
    const { desc, table } = this.#parts;
    this.#layer = this.#layers[index];
    this.#canChoose = false;
    this.#showPrompt(false);
    desc.text = descriptionOf(this.#layer);
    for (const [place, card] of table.items.entries()) {
      this.#showFace(card, place);
      card.chosen = false;
    }
    showLayers(this.#parts, this.#layer);
  }

  /** Shuffles the cards and lets the player choose one. */
  #startChoice(): void {
    const refusal = refusalOf(this.#layer);
    if (refusal) {
      pageTip(refusal);
      return;
    }
    this.#showPrompt(true);
    this.#window.busy = true;
    shuffleCards(this.#parts.table.items, () => {
      this.#canChoose = true;
      this.#window.busy = false;
    });
  }

  #drawCard(tapped: GiftCard): void {
    const result = draw(this.#layer);
    if (typeof result === 'string') {
      pageTip(result);
      this.#selectLayer(this.#layer.index);
      return;
    }
    this.#canChoose = false;
    this.#showPrompt(false);
    this.#window.busy = true;
    tapped.chosen = true;
    this.#announceGain(result, tapped);
    this.#reveal(tapped, result.card);
  }

  /** Shows the player's gain when the drawn card shows its face. */
  #announceGain({ payout, gain }: DrawResult, card: GiftCard): void {
    const { name } = CURRENCIES[this.#layer.currency];
    const from = card.toWorld();
    after(REVEAL_DELAY, () => {
      game.getGiftAct([gain], { from, noMessage: true });
      tip(`恭喜获得${payout}${name}，净赚${gain.num}`, { startY: 150, rise: 50, timeScale: 3, width: 550 });
    });
  }

  /** Turns over all cards: the tapped one with the drawn multiplier, the others in random order. */
  #reveal(tapped: GiftCard, drawn: number): void {
    const others = [...this.#layer.multipliers.keys()].filter((multiplier) => multiplier !== drawn);
    const takeRandom = () => others.splice(Math.floor(random() * others.length), 1)[0];
    revealCards(
      this.#parts.table.items,
      tapped,
      (card) => this.#showFace(card, card === tapped ? drawn : takeRandom()),
      () => {
        this.#window.busy = false;
      },
    );
  }

  #showFace(card: GiftCard, multiplier: number): void {
    const { currency, multipliers } = this.#layer;
    card.showText(FACES[multiplier], `${multipliers[multiplier]}倍`, CURRENCIES[currency].picture);
    card.faceUp = true;
  }

  /** Shows the prompt to choose a card in place of the draw button. */
  #showPrompt(isShown: boolean): void {
    this.#parts.startBtn.active = !isShown;
    this.#parts.choiceLb.active = isShown;
  }
}

/** Shows how much the player owns of the event's currency. */
function updateCounter(counter: Counter, currency: Currency): void {
  // The counter for diamonds updates itself.
  if (counter instanceof Purse) return;
  watchRecords(
    counter,
    () => heldAmount(currency),
    (num) => {
      counter.text = NumMath.numToString(num);
    },
  );
}

/** Closes the window when the event ends or a new day resets it. */
function closeWithEvent(window: GameWindow): void {
  watchRecords(window, doubleEvent, (runningEvent) => {
    if (runningEvent) return;
    pageTip('抱歉，活动已过期');
    window.close();
  });
  window.newDay = () => {
    // If the event has ended, the message about that is enough.
    if (!doubleEvent()) return;
    pageTip('新的一天，翻倍暴击活动已重置', { timeScale: 1.5 });
    window.close();
  };
}

/**
 * Creates the window of the double-card event (翻倍大爆击). Each layer that today's payments have unlocked gives one draw,
 * and every card wins.
 */
export function fanbei(): GameWindow | undefined {
  const event = doubleEvent();
  const layers = event && layersOf(event);
  if (!layers) {
    pageTip('加载出错，请尝试重启');
    return undefined;
  }
  const { currency } = layers[0];
  const { picture } = CURRENCIES[currency];
  const { node, parts, counters } = eventWindowLayout(event.title ?? '翻倍大爆击', [], [[picture, 176]]);
  const page = doublePageLayout();
  parts.pageNode.add(page.node);
  updateCounter(counters[0], currency);
  const window = new FullScreenWindow(node, (space) =>
    arrangeDoublePage(page.parts, arrangeEventWindow(parts, space, false)),
  );
  new CardGame(window, page.parts, layers);
  closeWithEvent(window);
  onTap(parts.closeBtn, () => window.close());
  return window;
}
