import { random } from '../../core/chance.ts';
import { checkConnect } from '../../core/connection.ts';
import { NumMath } from '../../core/numMath.ts';
import { paidToday } from '../../core/purchases.ts';
import { pageTip } from '../../core/tip.ts';
import { after } from '../../engine/clock.ts';
import { game, Main, PlayerInfo } from '../../singletons.ts';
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
      point: canDraw(index),
      drawn: isDrawn(index),
    });
  }
  ladder.bar.width = barLength(paid, LAYER_PAYMENTS);
  const { currency, cost } = chosen;
  const isDrawable = canDraw(chosen.index);
  startBtn.showPrice(currency, String(cost), isDrawable && heldAmount(currency) < cost);
  if (!isDrawable) startBtn.colour = 'grey';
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
  const { name, picture } = CURRENCIES[currency];
  const { node, parts, counters } = eventWindowLayout(event.title ?? '翻倍大爆击', [], [[picture, 176]]);
  const page = doublePageLayout();
  parts.pageNode.add(page.node);
  const { ladder, desc, startBtn, choiceLb } = page.parts;
  const cards = page.parts.table.items;
  const [counter] = counters;
  // The counter for diamonds updates itself.
  if (!(counter instanceof Purse)) {
    watchRecords(
      counter,
      () => heldAmount(currency),
      (num) => {
        counter.text = NumMath.numToString(num);
      },
    );
  }
  const window = new FullScreenWindow(node, (space) =>
    arrangeDoublePage(page.parts, arrangeEventWindow(parts, space, false)),
  );

  let layer = layers[firstLayer()];
  /** Whether the cards lie face down and the player has to choose one. */
  let canChoose = false;

  /** Shows the prompt to choose a card in place of the draw button. */
  function showPrompt(isShown: boolean): void {
    startBtn.active = !isShown;
    choiceLb.active = isShown;
  }
  function showFace(card: GiftCard, multiplier: number): void {
    card.showText(FACES[multiplier], `${layer.multipliers[multiplier]}倍`, picture);
    card.faceUp = true;
  }
  function selectLayer(index: number): void {
    layer = layers![index];
    canChoose = false;
    showPrompt(false);
    desc.text = descriptionOf(layer);
    for (const [place, card] of cards.entries()) {
      showFace(card, place);
      card.chosen = false;
    }
    showLayers(page.parts, layer);
  }
  function drawCard(tapped: GiftCard): void {
    const result = draw(layer);
    if (typeof result === 'string') {
      pageTip(result);
      selectLayer(layer.index);
      return;
    }
    const { payout, gain } = result;
    canChoose = false;
    showPrompt(false);
    window.busy = true;
    const others = [...layer.multipliers.keys()].filter((multiplier) => multiplier !== result.card);
    const takeRandom = () => others.splice(Math.floor(random() * others.length), 1)[0];
    tapped.chosen = true;
    const from = tapped.toWorld();
    after(REVEAL_DELAY, () => {
      game.getGiftAct([gain], { from, told: true });
      Main.showFlowTip(`恭喜获得${payout}${name}，净赚${gain.num}`, undefined, 150, 50, 3, 550);
    });
    revealCards(
      cards,
      tapped,
      (card) => showFace(card, card === tapped ? result.card : takeRandom()),
      () => {
        window.busy = false;
      },
    );
  }

  selectLayer(layer.index);
  watchRecords(
    window,
    () => PlayerInfo.revision,
    () => showLayers(page.parts, layer),
  );
  watchRecords(window, doubleEvent, (runningEvent) => {
    if (runningEvent) return;
    pageTip('抱歉，活动已过期');
    window.close();
  });
  for (const [index, layerButton] of ladder.layers.entries()) {
    layerButton.tapped = () => {
      if (index !== layer.index) selectLayer(index);
    };
  }
  startBtn.tapped = () => {
    const refusal = refusalOf(layer);
    if (refusal) {
      pageTip(refusal);
      return;
    }
    showPrompt(true);
    window.busy = true;
    shuffleCards(cards, () => {
      canChoose = true;
      window.busy = false;
    });
  };
  for (const card of cards) {
    card.tapped = () => {
      if (canChoose && !checkConnect(true)) drawCard(card);
    };
  }
  onTap(parts.closeBtn, () => window.close());
  window.newDay = () => {
    // If the event has ended, the message about that is enough.
    if (!doubleEvent()) return;
    pageTip('新的一天，翻倍暴击活动已重置', 1.5);
    window.close();
  };
  return window;
}
