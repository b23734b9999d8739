import { random } from '../../core/chance.ts';
import { checkConnect } from '../../core/connection.ts';
import { pageTip, tip } from '../../core/tip.ts';
import { GameAudio, Global, game, Main, PlayerInfo } from '../../singletons.ts';
import { lookOf } from '../../ui/gainLook.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { type GiftCard, revealCards } from '../shared/giftCard.ts';
import { shuffleCards } from '../shared/shuffleCards.ts';
import { tarotPageLayout } from './stonesLayout.ts';
import { freeDraws } from './stonesRules.ts';
import { canDraw, draw, isFree, tarotCards } from './tarotDraws.ts';

const showLevelUp = () => tip('对战等级已提升！', 3);
function showRefusal(): void {
  GameAudio?.playEff('refused');
  tip('积分不足');
}

/** Description for builds where nothing can be bought. It doesn't mention the free draws for payments. */
const POINTS_ONLY_TEXT = '本活动循环限时开放，活动开放期间玩家可以消耗10积分参与一次翻牌。点击叹号可查看具体概率公示。';

const currentPrizes = () => tarotCards.map(({ gain }) => gain());

/** Indexes of all cards, in the order of `tarotCards`. */
const UNSHUFFLED = tarotCards.map((_, index) => index);

/** Returns the card at each place of the table: the drawn one where the player tapped, the others in random order. */
function arrangeAround(drawn: number, tappedPlace: number): number[] {
  const others = UNSHUFFLED.filter((card) => card !== drawn);
  const takeRandom = () => others.splice(Math.floor(random() * others.length), 1)[0];
  return tarotCards.map((_, place) => (place === tappedPlace ? drawn : takeRandom()));
}

/** Creates the tarot page: the player chooses one of six cards, or draws ten times at once. */
export function tarot(height: number) {
  const page = tarotPageLayout(height);
  const { table, qBtn, choiceLb, desc, freeLb, oneBtn, oneBtnPrice, tenBtn, tenBtnPrice } = page.parts;
  const cards = table.items;
  const lights = page.node.add(new MergeLights());
  let state: 'open' | 'choosing' | 'turning' = 'open';
  let prizes = currentPrizes();
  /** Index of the card at each place of the table. */
  let cardAt = UNSHUFFLED;

  const showFace = (card: GiftCard) => {
    const index = cardAt[cards.indexOf(card)];
    const { picture = '', count = '' } = lookOf(prizes[index]);
    card.show(index, picture, `x${count}`);
    if (state !== 'turning' || !card.chosen) return;
    lights.flash(0, 0, card);
    GameAudio?.playEff('giftOut');
  };
  /** Puts the cards back in order and shows their prizes. */
  const resetCards = () => {
    prizes = currentPrizes();
    cardAt = UNSHUFFLED;
    state = 'open';
    choiceLb.active = false;
    for (const card of cards) {
      card.chosen = false;
      card.faceUp = true;
      showFace(card);
    }
  };

  /** Shuffles the cards and lets the player choose one. The player pays when they choose. */
  function startChoice(): void {
    resetCards();
    state = 'turning';
    choiceLb.active = true;
    shuffleCards(cards, () => {
      state = 'choosing';
    });
  }

  function drawCard(chosen: GiftCard): void {
    if (checkConnect(true)) return;
    const drawn = draw(1);
    if (!drawn) {
      showRefusal();
      return;
    }
    state = 'turning';
    choiceLb.active = false;
    prizes = currentPrizes();
    cardAt = arrangeAround(drawn.card, cards.indexOf(chosen));
    chosen.chosen = true;
    revealCards(cards, chosen, showFace, () => {
      state = 'open';
      game.getGiftAct(drawn.gains, { from: chosen.toWorld(), shown: true });
      if (drawn.levelUp) showLevelUp();
    });
  }

  for (const [place, card] of cards.entries()) {
    card.tapped = () => {
      if (state === 'choosing') return drawCard(card);
      const gift = prizes[cardAt[place]];
      if (state === 'open' && gift.kind === 'item') Main.open('itemDetailsNode', gift.id);
    };
  }
  oneBtn.tapped = () => {
    if (state === 'choosing') pageTip('请点击选择一张牌');
    if (state !== 'open') return;
    if (canDraw(1)) startChoice();
    else showRefusal();
  };
  tenBtn.tapped = () => {
    if (state === 'turning') return;
    const drawn = draw(10);
    if (!drawn) return showRefusal();
    resetCards();
    Main.open('getGiftItem', drawn.gains, {
      title: '惊喜塔罗',
      prize: 'event/pvpZS/zsTaluo',
      closed: () => drawn.levelUp && showLevelUp(),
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
  if (Global.cantPay) desc.text = POINTS_ONLY_TEXT;
  resetCards();
  showPrices();
  watchRecords(page.node, () => PlayerInfo.revision, showPrices);
  // The amount of gold in the prizes grows with the stage. Cards that were drawn keep their amount.
  watchRecords(
    page.node,
    () => PlayerInfo.userData.stage,
    () => state === 'open' && cardAt === UNSHUFFLED && resetCards(),
  );
  return page;
}
