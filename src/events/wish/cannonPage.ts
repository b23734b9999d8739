import { itemCount } from '../../core/bag.ts';
import type { Gain } from '../../core/gains.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { after } from '../../engine/clock.ts';
import { eachTick } from '../../engine/component.ts';
import type { Node } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { GameAudio, game, Main } from '../../singletons.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { kindLook, PieceView } from '../../ui/pieceView.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { CANNON, cannonPageLayout } from './wishLayout.ts';
import { chosenCannon, exchange, WISH_PRICE } from './wishRules.ts';

/** The cannon moves up and down by this distance, once in this number of ticks. */
const FLOATING = { distance: 6, ticks: 200 };
/** Rotation of the light behind the cannon, in degrees per tick. */
const LIGHT_SPEED = 0.1;
/** Time to look at the cannon before the popup with the prize opens, in seconds. */
const PRIZE_DELAY = 0.6;

type Parts = ReturnType<typeof cannonPageLayout>['parts'];

const showCannon = (piece: PieceView, id: number): void => piece.show(kindLook(id, 5));

/** Shows the chosen cannon, or a question mark before the player has chosen one. */
function showWish({ paoSp, question, costNode, wishBtn, nameLb }: Parts, id: number | undefined): void {
  paoSp.active = costNode.active = id !== undefined;
  question.active = id === undefined;
  wishBtn.text = id ? '兑换' : '我要许愿';
  wishBtn.colour = id && itemCount(ITEM.wishStone) < WISH_PRICE ? 'grey' : 'green';
  nameLb.text = id ? Main.getAttrById(id)!.name : '';
  if (id) showCannon(paoSp, id);
}

function showStones({ stones }: Parts): void {
  stones.share = itemCount(ITEM.wishStone) / WISH_PRICE;
  stones.text = `${itemCount(ITEM.wishStone)}/${WISH_PRICE}`;
}

function showPrize(gain: Gain, id: number): void {
  const prize = new PieceView();
  showCannon(prize, id);
  prize.scale = 1.7;
  Main.open('getGiftItem', [gain], { title: '兑换成功', named: true, prize });
}

/** Moves the cannon up and down, and rotates the light behind it. */
function animateStage(node: Node, { paoSp, question, light }: Parts): void {
  let tick = 0;
  eachTick(node, () => {
    const wave = Math.sin((++tick * 2 * Math.PI) / FLOATING.ticks);
    paoSp.y = question.y = CANNON.y + FLOATING.distance * wave;
    light.angle += LIGHT_SPEED;
  });
}

/** The player's wish: the chosen cannon, and its exchange for stones. */
class Wish {
  readonly #parts: Parts;
  readonly #lights: MergeLights;
  #shownId = chosenCannon();
  /** True during the animation after an exchange. Until it ends, the page still shows the cannon. */
  #isExchanging = false;

  constructor(parts: Parts) {
    this.#parts = parts;
    this.#lights = parts.stageNode.add(new MergeLights());
    this.#lights.place(0, CANNON.y);
    this.#lights.scale = CANNON.scale;
    this.update();
  }

  update(): void {
    if (this.#isExchanging) return;
    const id = chosenCannon();
    showWish(this.#parts, id);
    if (id && !this.#shownId) this.#celebrate();
    this.#shownId = id;
    showStones(this.#parts);
  }

  /** Exchanges stones for the cannon with this id, and shows it in a popup after a short animation. */
  exchangeStones(id: number): void {
    this.#isExchanging = true;
    const gain = exchange();
    if (!gain) {
      this.#isExchanging = false;
      GameAudio?.playEff('refused');
      tip('许愿石不足');
      return;
    }
    const window = game.xuyuan!;
    window.busy = true;
    this.#celebrate();
    after(PRIZE_DELAY, () => {
      window.busy = this.#isExchanging = false;
      this.update();
      showPrize(gain, id);
    });
  }

  #celebrate(): void {
    GameAudio?.playEff('shengxing');
    this.#lights.flash(0, 0);
    tween(this.#parts.paoSp)
      .to(0.12, { scale: 1.2 * CANNON.scale }, 'quadOut')
      .to(0.3, { scale: CANNON.scale }, 'backOut')
      .start();
  }
}

/** Creates the wish page: the player chooses a cannon, collects stones and exchanges them for it. */
export function cannonPage(height: number) {
  const { node, parts } = cannonPageLayout(height);
  const wish = new Wish(parts);
  watchRecords(
    node,
    () => `${chosenCannon()} ${itemCount(ITEM.wishStone)}`,
    () => wish.update(),
  );
  parts.wishBtn.tapped = () => {
    const id = chosenCannon();
    if (id) wish.exchangeStones(id);
    else Main.open('xyChoose');
  };
  animateStage(node, parts);
  return { node, parts };
}
