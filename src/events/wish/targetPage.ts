import { held } from '../../core/bag.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { after } from '../../engine/clock.ts';
import { eachTick } from '../../engine/component.ts';
import { tween } from '../../engine/tween.ts';
import { GameAudio, game, Main } from '../../singletons.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { kindLook, PieceView } from '../../ui/piece.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { CANNON, wishPage } from './wishLayout.ts';
import { exchange, target, WISH_PRICE } from './wishRules.ts';

const FLOAT = { reach: 6, ticks: 200 };
/** Rotation of the light behind the cannon, in degrees per tick. */
const TURN = 0.1;
/** Time to look at the cannon before the list of prizes opens, in seconds. */
const CHEER = 0.6;

const showCannon = (piece: PieceView, id: number): void => piece.show(kindLook(id, 5));

/** Creates the wish page: the player chooses a cannon, collects stones and exchanges them for it. */
export function targetPage(height: number) {
  const { node, parts } = wishPage(height);
  const { paoSp, question, light, costNode, wishBtn } = parts;
  const lights = parts.stageNode.add(new MergeLights());
  lights.place(0, CANNON.y);
  lights.scale = CANNON.scale;
  let shown = target();
  /** Whether an exchange is being celebrated. The cannon stays visible until then. */
  let leaving = false;

  function show(): void {
    if (leaving) return;
    const id = target();
    paoSp.active = costNode.active = id !== undefined;
    question.active = id === undefined;
    wishBtn.text = id ? '兑换' : '我要许愿';
    wishBtn.colour = id && held(ITEM.wishStone) < WISH_PRICE ? 'grey' : 'green';
    parts.nameLb.text = id ? Main.getAttrById(id)!.name : '';
    if (id) showCannon(paoSp, id);
    if (id && !shown) cheer();
    shown = id;
    parts.stones.share = held(ITEM.wishStone) / WISH_PRICE;
    parts.stones.text = `${held(ITEM.wishStone)}/${WISH_PRICE}`;
  }
  function cheer(): void {
    GameAudio?.playEff('shengxing');
    lights.flash(0, 0);
    tween(paoSp)
      .to(0.12, { scale: 1.2 * CANNON.scale }, 'quadOut')
      .to(0.3, { scale: CANNON.scale }, 'backOut')
      .start();
  }
  function give(id: number): void {
    leaving = true;
    const gain = exchange();
    if (!gain) {
      leaving = false;
      GameAudio?.playEff('refused');
      tip('许愿石不足');
      return;
    }
    const room = game.xuyuan!;
    room.busy = true;
    cheer();
    after(CHEER, () => {
      room.busy = leaving = false;
      show();
      const prize = new PieceView();
      showCannon(prize, id);
      prize.scale = 1.7;
      Main.open('getGiftItem', [gain], { title: '兑换成功', named: true, prize });
    });
  }
  show();
  watchRecords(node, () => `${target()} ${held(ITEM.wishStone)}`, show);
  wishBtn.tapped = () => {
    const id = target();
    if (id) give(id);
    else Main.open('xyChoose');
  };

  let tick = 0;
  eachTick(node, () => {
    const wave = Math.sin((++tick * 2 * Math.PI) / FLOAT.ticks);
    paoSp.y = question.y = CANNON.y + FLOAT.reach * wave;
    light.angle += TURN;
  });
  return { node, parts };
}
