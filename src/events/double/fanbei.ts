/*
 * Builds the window of the double-card event, in which the player picks a layer, has its cards
 * shuffled and taps one. The handlers are closures in `fanbei` that share `layer`, the selected
 * layer, and `waiting`, which allows a card tap only after a shuffle. Control runs from `choose`
 * through the draw button and the shuffle to `turn`, which draws and then reveals every card.
 * Watchers redraw the ladder when the player's data changes and close the window when the event
 * stops.
 */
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
import { arrangeEventRoom, eventWindowLayout } from '../room/eventRoom.ts';
import { type GiftCard, revealCards } from '../room/giftCard.ts';
import { shuffle } from '../room/shuffle.ts';
import { arrangeDouble, doublePage, fillOf } from './doubleLayout.ts';
import { doubleEvent, isDrawn, isOpen, NEEDS, waitsIn } from './doubleRules.ts';
import { CURRENCIES, describe, draw, firstLayer, type Layer, layersOf, ownedOf, refusalOf } from './draws.ts';

/** Card pictures by multiplier, lowest first. Higher multipliers have warmer colours. */
const FACES = [0, 1, 4, 3, 5];

/** Time until a turned card shows its face, in seconds. */
const TURNED = 0.4;

type Parts = ReturnType<typeof doublePage>['parts'];

/** Updates the ladder for today's payments, and the draw button for the selected layer. */
function showSteps({ ladder, startBtn }: Parts, { at: chosen, currency, cost }: Layer): void {
  const paid = paidToday();
  // Gives -1 when every layer is open, so no step is marked as next.
  const next = NEEDS.findIndex((_, at) => !isOpen(at));
  for (const [at, step] of ladder.layers.entries()) {
    // With 50 paid, a step that needs 100 shows 50, and a step that needs 30 shows 0 instead of
    // -20.
    const need = Math.max(0, NEEDS[at] - paid);
    step.show({ need, next: at === next, chosen: at === chosen, point: waitsIn(at), drawn: isDrawn(at) });
  }
  ladder.bar.width = fillOf(paid, NEEDS);
  const waits = waitsIn(chosen);
  startBtn.showPrice(currency, String(cost), waits && ownedOf(currency) < cost);
  if (!waits) startBtn.colour = 'grey';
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
  const page = doublePage();
  parts.pageNode.add(page.node);
  const { ladder, desc, startBtn, choiceLb } = page.parts;
  const cards = page.parts.table.items;
  const [counter] = counters;
  // A `Purse` gets no watcher here. Other counters follow `ownedOf`.
  if (!(counter instanceof Purse)) {
    watchRecords(
      counter,
      () => ownedOf(currency),
      (num) => {
        counter.text = NumMath.numToString(num);
      },
    );
  }
  const room = new FullScreenWindow(node, (space) => arrangeDouble(page.parts, arrangeEventRoom(parts, space, false)));

  let layer = layers[firstLayer()];
  /** Whether the cards lie face down and the player has to choose one. */
  let waiting = false;

  /** Shows the prompt to choose a card in place of the draw button. */
  function ask(asking: boolean): void {
    startBtn.active = !asking;
    choiceLb.active = asking;
  }
  function show(card: GiftCard, at: number): void {
    card.showWord(FACES[at], `${layer.multipliers[at]}倍`, picture);
    card.faceUp = true;
  }
  function choose(at: number): void {
    // The `!` is needed because the check for undefined above doesn't narrow `layers` inside a
    // hoisted function.
    layer = layers![at];
    // Changing the layer after a shuffle cancels the choice, so the new layer's cards must be
    // shuffled before one can be tapped.
    waiting = false;
    ask(false);
    desc.text = describe(layer);
    for (const [place, card] of cards.entries()) {
      show(card, place);
      card.chosen = false;
    }
    showSteps(page.parts, layer);
  }
  // The result comes from `draw`, not from the position of the tapped card. If `draw` refuses with
  // a text, the layer is set up again from the start.
  function turn(card: GiftCard): void {
    const result = draw(layer);
    if (typeof result === 'string') {
      pageTip(result);
      choose(layer.at);
      return;
    }
    const { drawn, payout, gain } = result;
    waiting = false;
    ask(false);
    room.busy = true;
    const others = [...layer.multipliers.keys()].filter((at) => at !== drawn);
    card.chosen = true;
    const from = card.toWorld();
    // Waits for the face to show, so that the message doesn't give away the result early.
    after(TURNED, () => {
      game.getGiftAct([gain], { from, told: true });
      Main.showFlowTip(`恭喜获得${payout}${name}，净赚${gain.num}`, undefined, 150, 50, 3, 550);
    });
    // Each other card removes a random entry from `others`, so no multiplier appears twice. With 2
    // drawn, `others` is [0, 1, 3, 4]; a random 0.5 takes 3 and leaves [0, 1, 4].
    revealCards(
      cards,
      card,
      (one) => show(one, one === card ? drawn : others.splice(Math.floor(random() * others.length), 1)[0]),
      () => {
        room.busy = false;
      },
    );
  }

  choose(layer.at);
  watchRecords(
    room,
    () => PlayerInfo.revision,
    () => showSteps(page.parts, layer),
  );
  watchRecords(room, doubleEvent, (runs) => {
    if (runs) return;
    pageTip('抱歉，活动已过期');
    room.close();
  });
  // Tapping the selected layer again does nothing, so it can't cancel a choice in progress.
  for (const [at, step] of ladder.layers.entries()) step.tapped = () => at !== layer.at && choose(at);
  startBtn.tapped = () => {
    const refusal = refusalOf(layer);
    if (refusal) {
      pageTip(refusal);
      return;
    }
    ask(true);
    room.busy = true;
    shuffle(cards, () => {
      waiting = true;
      room.busy = false;
    });
  };
  // `waiting` is tested first, so the connection is checked only when a card can be drawn.
  for (const card of cards) card.tapped = () => waiting && !checkConnect(true) && turn(card);
  onTap(parts.closeBtn, () => room.close());
  room.newDay = () => {
    // Without a running event, the watcher above closes the window with its own message.
    if (!doubleEvent()) return;
    pageTip('新的一天，翻倍暴击活动已重置', 1.5);
    room.close();
  };
  return room;
}
