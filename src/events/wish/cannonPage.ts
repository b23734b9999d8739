import { itemCount } from '../../core/bag.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { after } from '../../engine/clock.ts';
import { eachTick } from '../../engine/component.ts';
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

const showCannon = (piece: PieceView, id: number): void => piece.show(kindLook(id, 5));

/** Creates the wish page: the player chooses a cannon, collects stones and exchanges them for it. */
export function cannonPage(height: number) {
  const { node, parts } = cannonPageLayout(height);
  const { paoSp, question, light, costNode, wishBtn } = parts;
  const lights = parts.stageNode.add(new MergeLights());
  lights.place(0, CANNON.y);
  lights.scale = CANNON.scale;
  let shownId = chosenCannon();
  /** True during the animation after an exchange. Until it ends, the page still shows the cannon. */
  let isExchanging = false;

  function show(): void {
    if (isExchanging) return;
    const id = chosenCannon();
    paoSp.active = costNode.active = id !== undefined;
    question.active = id === undefined;
    wishBtn.text = id ? '兑换' : '我要许愿';
    wishBtn.colour = id && itemCount(ITEM.wishStone) < WISH_PRICE ? 'grey' : 'green';
    parts.nameLb.text = id ? Main.getAttrById(id)!.name : '';
    if (id) showCannon(paoSp, id);
    if (id && !shownId) celebrate();
    shownId = id;
    parts.stones.share = itemCount(ITEM.wishStone) / WISH_PRICE;
    parts.stones.text = `${itemCount(ITEM.wishStone)}/${WISH_PRICE}`;
  }
  function celebrate(): void {
    GameAudio?.playEff('shengxing');
    lights.flash(0, 0);
    tween(paoSp)
      .to(0.12, { scale: 1.2 * CANNON.scale }, 'quadOut')
      .to(0.3, { scale: CANNON.scale }, 'backOut')
      .start();
  }
  function exchangeStones(id: number): void {
    isExchanging = true;
    const gain = exchange();
    if (!gain) {
      isExchanging = false;
      GameAudio?.playEff('refused');
      tip('许愿石不足');
      return;
    }
    const window = game.xuyuan!;
    window.busy = true;
    celebrate();
    after(PRIZE_DELAY, () => {
      window.busy = isExchanging = false;
      show();
      const prize = new PieceView();
      showCannon(prize, id);
      prize.scale = 1.7;
      Main.open('getGiftItem', [gain], { title: '兑换成功', named: true, prize });
    });
  }
  show();
  watchRecords(node, () => `${chosenCannon()} ${itemCount(ITEM.wishStone)}`, show);
  wishBtn.tapped = () => {
    const id = chosenCannon();
    if (id) exchangeStones(id);
    else Main.open('xyChoose');
  };

  let tick = 0;
  eachTick(node, () => {
    const wave = Math.sin((++tick * 2 * Math.PI) / FLOATING.ticks);
    paoSp.y = question.y = CANNON.y + FLOATING.distance * wave;
    light.angle += LIGHT_SPEED;
  });
  return { node, parts };
}
