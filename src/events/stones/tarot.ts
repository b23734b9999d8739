import { random } from '../../core/chance.ts';
import { checkConnect } from '../../core/connection.ts';
import { pageTip, tip } from '../../core/tip.ts';
import { GameAudio, Global, game, Main, PlayerInfo } from '../../singletons.ts';
import { lookOf } from '../../ui/gainLook.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { type GiftCard, revealCards } from '../room/giftCard.ts';
import { shuffle } from '../room/shuffle.ts';
import { tarotPage } from './stonesLayout.ts';
import { freeDraws } from './stonesRules.ts';
import { canDraw, draw, isFree, tarotCards } from './tarotDraws.ts';

const tellLevel = () => tip('对战等级已提升！', 3);
function refuse(): void {
  GameAudio?.playEff('refused');
  tip('积分不足');
}

/** Description for builds where nothing can be bought, so payments can't bring free draws. */
const FOR_POINTS = '本活动循环限时开放，活动开放期间玩家可以消耗10积分参与一次翻牌。点击叹号可查看具体概率公示。';

const allGifts = () => tarotCards.map(({ gain }) => gain());

const IN_ORDER = tarotCards.map((_, card) => card);

/** Returns which card lies at each place: the drawn one where the player tapped, the others in random order. */
function scatter(card: number, place: number): number[] {
  const others = IN_ORDER.filter((one) => one !== card);
  return IN_ORDER.map((at) => (at === place ? card : others.splice(Math.floor(random() * others.length), 1)[0]));
}

/** Creates the tarot page: the player chooses one of six cards, or draws ten times at once. */
export function tarot(height: number) {
  const page = tarotPage(height);
  const { table, qBtn, choiceLb, desc, freeLb, oneBtn, oneBtnPrice, tenBtn, tenBtnPrice } = page.parts;
  const cards = table.items;
  const lights = page.node.add(new MergeLights());
  let state: 'open' | 'choosing' | 'turning' = 'open';
  let gifts = allGifts();
  /** Index of the card at each place of the table. */
  let dealt = IN_ORDER;

  const show = (card: GiftCard) => {
    const at = dealt[cards.indexOf(card)];
    const { picture = '', count = '' } = lookOf(gifts[at]);
    card.show(at, picture, `x${count}`);
    if (state !== 'turning' || !card.chosen) return;
    lights.flash(0, 0, card);
    GameAudio?.playEff('giftOut');
  };
  const deal = () => {
    gifts = allGifts();
    dealt = IN_ORDER;
    state = 'open';
    choiceLb.active = false;
    for (const card of cards) {
      card.chosen = false;
      card.faceUp = true;
      show(card);
    }
  };

  /** Shuffles the cards and lets the player choose one. They pay only when they choose. */
  function offer(): void {
    deal();
    state = 'turning';
    choiceLb.active = true;
    shuffle(cards, () => {
      state = 'choosing';
    });
  }

  function choose(chosen: GiftCard): void {
    if (checkConnect(true)) return;
    const drawn = draw(1);
    if (!drawn) {
      refuse();
      return;
    }
    state = 'turning';
    choiceLb.active = false;
    gifts = allGifts();
    dealt = scatter(drawn.card, cards.indexOf(chosen));
    chosen.chosen = true;
    revealCards(cards, chosen, show, () => {
      state = 'open';
      game.getGiftAct(drawn.gains, { from: chosen.toWorld(), shown: true });
      if (drawn.raised) tellLevel();
    });
  }

  for (const [place, card] of cards.entries()) {
    card.tapped = () => {
      if (state === 'choosing') return choose(card);
      const gift = gifts[dealt[place]];
      if (state === 'open' && gift.kind === 'item') Main.open('itemDetailsNode', gift.id);
    };
  }
  oneBtn.tapped = () => {
    if (state === 'choosing') pageTip('请点击选择一张牌');
    else if (state === 'open') canDraw(1) ? offer() : refuse();
  };
  tenBtn.tapped = () => {
    if (state === 'turning') return;
    const drawn = draw(10);
    if (!drawn) return refuse();
    deal();
    Main.open('getGiftItem', drawn.gains, {
      title: '惊喜塔罗',
      prize: 'event/pvpZS/zsTaluo',
      closed: () => drawn.raised && tellLevel(),
    });
  };
  qBtn.tapped = () => Main.open('taluoOdds');

  const showPrices = () => {
    const free = freeDraws();
    freeLb.text = free > 0 ? `剩余免费次数${free}次` : '';
    for (const [draws, button, price] of [
      [1, oneBtn, oneBtnPrice],
      [10, tenBtn, tenBtnPrice],
    ] as const) {
      button.colour = isFree(draws) ? 'yellow' : 'green';
      price.active = !isFree(draws);
      price.short = !canDraw(draws);
    }
  };
  if (Global.cantPay) desc.text = FOR_POINTS;
  deal();
  showPrices();
  watchRecords(page.node, () => PlayerInfo.revision, showPrices);
  // The amount of gold in the prizes grows with the stage. Cards that were drawn keep their amount.
  watchRecords(
    page.node,
    () => PlayerInfo.userData.stage,
    () => state === 'open' && dealt === IN_ORDER && deal(),
  );
  return page;
}
