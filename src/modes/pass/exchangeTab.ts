import { checkConnect } from '../../core/connection.ts';
import { canPay } from '../../core/costs.ts';
import { tip } from '../../core/tip.ts';
import { zhanlingDuihuanConfig } from '../../data/battlePass.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { GameAudio, Main } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import {
  BOX_OFFERS,
  boughtCount,
  descriptionOf,
  exchange,
  guaranteeText,
  ITEM_OFFERS,
  isBox,
  type Offer,
  priceOf,
  remainingCount,
} from './exchange.ts';
import { boxCell, exchangeLayout, itemCell } from './passPages.ts';
import { showMessage } from './raiseWindow.ts';

const pictureOf = (ware: Offer): string => (isBox(ware) ? `mode/box-${ware}` : `item/${ware}`);

/** Creates the exchange tab, 兑换, which sells boxes and items for the coins of the battle pass. */
export function exchangeTab(toQuests: () => void): Node {
  const page = new Node('duihuan');
  const place = (ware: Offer, { node, parts }: ReturnType<typeof itemCell>, x: number, y: number) => {
    const { name, need, limite } = zhanlingDuihuanConfig[ware];
    page.add(node).place(x, y);
    parts.name.text = name;
    parts.buy.tapped = () => Main.open('passExchange', ware, toQuests);
    watchRecords(
      node,
      () => canPay(priceOf(ware, 1)),
      (enough) => parts.buy.showPrice('coin', `${need}兑换`, !enough),
    );
    watchRecords(
      node,
      () => boughtCount(ware),
      (bought) => {
        parts.limit.text = `本月限购${bought}/${limite}`;
        parts.buy.enabled = bought < limite;
      },
    );
  };
  for (const [index, ware] of BOX_OFFERS.entries()) {
    const cell = boxCell(pictureOf(ware));
    cell.parts.about.text = guaranteeText(ware);
    place(ware, cell, index % 2 ? 178 : -178, -168 - Math.floor(index / 2) * 300);
  }
  for (const [index, ware] of ITEM_OFFERS.entries()) place(ware, itemCell(pictureOf(ware)), (index - 1) * 237, -768);
  return page;
}

/** Opens the purchase popup with the contents and the number to buy. */
export function passExchange(ware: Offer, toQuests: () => void): GameWindow | undefined {
  const { node, parts } = exchangeLayout();
  const { name, gifts } = zhanlingDuihuanConfig[ware];
  let count = 1;
  const show = () => {
    const price = priceOf(ware, count);
    parts.count.count = count;
    parts.left.text = `可购买${count}/${remainingCount(ware)}`;
    parts.buyBtn.showPrice('coin', `${price.num}购买`, !canPay(price));
  };
  const step = (by: number) => {
    count += by;
    show();
  };
  node.title = name;
  parts.about.text = descriptionOf(ware);
  parts.contents.items = gifts;
  parts.count.less = () => count > 1 && step(-1);
  // The player can select one more than they can pay for, to see how many coins are missing.
  parts.count.more = () => count < remainingCount(ware) && canPay(priceOf(ware, count)) && step(1);
  parts.buyBtn.tapped = () => {
    if (checkConnect()) return;
    const gains = exchange(ware, count);
    if (gains) {
      GameAudio?.playEff('buy');
      Main.open('getGiftItem', gains, {
        named: true,
        prize: new Sprite(pictureOf(ware)),
        closed: () => tip('道具已放入背包'),
      });
      return node.close();
    }
    GameAudio?.playEff('refused');
    showMessage('战令币不足，提升战令等级可以获得战令币', 2);
    node.close(() => Main.open('passRaise', toQuests));
  };
  show();
  return node;
}
