import { random } from '../../core/chance.ts';
import { checkConnect } from '../../core/connection.ts';
import { pageTip, tip } from '../../core/tip.ts';
import type { Node } from '../../engine/node.ts';
import { GameAudio, Global, game, Main, PlayerInfo } from '../../singletons.ts';
import { lookOf } from '../../ui/gainLook.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { type GiftCard, revealCards } from '../shared/giftCard.ts';
import { shuffleCards } from '../shared/shuffleCards.ts';
import { tarotPageLayout } from './stonesLayout.ts';
import { freeDraws } from './stonesRules.ts';
import { canDraw, draw, isFree, tarotCards } from './tarotDraws.ts';

type Parts = ReturnType<typeof tarotPageLayout>['parts'];

const showLevelUp = () => tip('对战等级已提升！', { timeScale: 3 });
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

/** The six cards on the table. They show their prizes until the player draws. */
class TarotTable {
  readonly #cards: readonly GiftCard[];
  /** The prompt to choose a card. */
  readonly #prompt: Node;
  readonly #lights: MergeLights;
  #state: 'open' | 'choosing' | 'turning' = 'open';
  #prizes = currentPrizes();
  /** Index of the card at each place of the table. */
  #cardAt = UNSHUFFLED;

  constructor(cards: readonly GiftCard[], prompt: Node, lights: MergeLights) {
    this.#cards = cards;
    this.#prompt = prompt;
    this.#lights = lights;
    for (const [place, card] of cards.entries()) card.tapped = () => this.#tapCard(card, place);
    this.#reset();
  }

  /** Updates the prizes, unless the cards still show the result of a draw. */
  updatePrizes(): void {
    if (this.#state === 'open' && this.#cardAt === UNSHUFFLED) this.#reset();
  }

  /** Shuffles the cards and lets the player choose one. The player pays when they choose. */
  startChoice(): void {
    if (this.#state === 'choosing') pageTip('请点击选择一张牌');
    if (this.#state !== 'open') return;
    if (!canDraw(1)) {
      showRefusal();
      return;
    }
    this.#reset();
    this.#state = 'turning';
    this.#prompt.active = true;
    shuffleCards(this.#cards, () => {
      this.#state = 'choosing';
    });
  }

  /** Draws ten times at once and shows the prizes in a popup. */
  drawTen(): void {
    if (this.#state === 'turning') return;
    const drawn = draw(10);
    if (!drawn) {
      showRefusal();
      return;
    }
    this.#reset();
    Main.open('getGiftItem', drawn.gains, {
      title: '惊喜塔罗',
      prize: 'event/pvpZS/zsTaluo',
      closed: () => drawn.levelUp && showLevelUp(),
    });
  }

  #tapCard(card: GiftCard, place: number): void {
    if (this.#state === 'choosing') {
      this.#drawCard(card);
      return;
    }
    const gift = this.#prizes[this.#cardAt[place]];
    if (this.#state === 'open' && gift.kind === 'item') Main.open('itemDetailsNode', gift.id);
  }

  #drawCard(chosen: GiftCard): void {
    if (checkConnect(true)) return;
    const drawn = draw(1);
    if (!drawn) {
      showRefusal();
      return;
    }
    this.#state = 'turning';
    this.#prompt.active = false;
    this.#prizes = currentPrizes();
    this.#cardAt = arrangeAround(drawn.card, this.#cards.indexOf(chosen));
    chosen.chosen = true;
    const show = (card: GiftCard) => {
      this.#showFace(card);
      if (card === chosen) this.#celebrate(card);
    };
    revealCards(this.#cards, chosen, show, () => {
      this.#state = 'open';
      game.getGiftAct(drawn.gains, { from: chosen.toWorld(), shown: true });
      if (drawn.levelUp) showLevelUp();
    });
  }

  #celebrate(card: GiftCard): void {
    this.#lights.flash(0, 0, card);
    GameAudio?.playEff('giftOut');
  }

  /** Puts the cards back in order and shows their prizes. */
  #reset(): void {
    this.#prizes = currentPrizes();
    this.#cardAt = UNSHUFFLED;
    this.#state = 'open';
    this.#prompt.active = false;
    for (const card of this.#cards) {
      card.chosen = false;
      card.faceUp = true;
      this.#showFace(card);
    }
  }

  #showFace(card: GiftCard): void {
    const index = this.#cardAt[this.#cards.indexOf(card)];
    const { picture = '', count = '' } = lookOf(this.#prizes[index]);
    card.show(index, picture, `x${count}`);
  }
}

/** Updates the number of free draws, and the prices of one draw and of ten. */
function showPrices({ freeLb, oneBtn, oneBtnPrice, tenBtn, tenBtnPrice }: Parts): void {
  const free = freeDraws();
  freeLb.text = free > 0 ? `剩余免费次数${free}次` : '';
  for (const [draws, button, price] of [
    [1, oneBtn, oneBtnPrice],
    [10, tenBtn, tenBtnPrice],
  ] as const) {
    button.colour = isFree(draws) ? 'yellow' : 'green';
    price.active = !isFree(draws);
    price.unaffordable = !canDraw(draws);
  }
}

/** Creates the tarot page: the player chooses one of six cards, or draws ten times at once. */
export function tarot(height: number) {
  const page = tarotPageLayout(height);
  const { node, parts } = page;
  const table = new TarotTable(parts.table.items, parts.choiceLb, node.add(new MergeLights()));
  parts.oneBtn.tapped = () => table.startChoice();
  parts.tenBtn.tapped = () => table.drawTen();
  parts.qBtn.tapped = () => Main.open('taluoOdds');
  if (Global.cantPay) parts.desc.text = POINTS_ONLY_TEXT;
  showPrices(parts);
  watchRecords(
    node,
    () => PlayerInfo.revision,
    () => showPrices(parts),
  );
  // The amount of gold in the prizes grows with the stage.
  watchRecords(
    node,
    () => PlayerInfo.userData.stage,
    () => table.updatePrizes(),
  );
  return page;
}
