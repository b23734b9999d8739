/*
 * Shows the offers of the exchange as a grid of cells and sells them through a popup. A tap on a
 * cell opens the popup, which calls `exchange` and then shows the gains or, if that is refused,
 * leads to the popup for buying a level. The cells watch the records, so they follow a purchase
 * made in the popup. `toQuests` is only handed on, from the tab through both popups.
 */
import { checkConnect } from '../../core/connection.ts';
import { canPay } from '../../core/costs.ts';
import { tip } from '../../core/tip.ts';
import { zhanlingDuihuanConfig } from '../../data/battlePass.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { GameAudio, Main } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { showMessage } from './buyLevelWindow.ts';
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
import { boxCell, exchangeLayout, itemCell } from './passPageLayouts.ts';

const pictureOf = (offer: Offer): string => (isBox(offer) ? `mode/box-${offer}` : `item/${offer}`);

/** Creates the exchange tab, 兑换, which sells boxes and items for the coins of the battle pass. */
export function exchangeTab(toQuests: () => void): Node {
  const page = new Node('duihuan');
  // Fills boxes and items alike, as both kinds of cell have the parts `name`, `limit` and `buy`.
  const addCell = (offer: Offer, { node, parts }: ReturnType<typeof itemCell>, x: number, y: number) => {
    const { name, need, limite } = zhanlingDuihuanConfig[offer];
    page.add(node).place(x, y);
    parts.name.text = name;
    parts.buy.tapped = () => Main.open('passExchange', offer, toQuests);
    // The price is for one piece. Missing coins only change how it is shown, while `enabled` below
    // depends on the limit alone.
    watchRecords(
      node,
      () => canPay(priceOf(offer, 1)),
      (enough) => parts.buy.showPrice('coin', `${need}兑换`, !enough),
    );
    watchRecords(
      node,
      () => boughtCount(offer),
      (bought) => {
        parts.limit.text = `本月限购${bought}/${limite}`;
        // The button is off at the limit, so a popup opened from here can start with a count of 1.
        parts.buy.enabled = bought < limite;
      },
    );
  };
  for (const [index, offer] of BOX_OFFERS.entries()) {
    const cell = boxCell(pictureOf(offer));
    cell.parts.about.text = guaranteeText(offer);
    // Boxes fill two columns: index 0 lands at (-178, -168) and index 3 at (178, -468).
    addCell(offer, cell, index % 2 ? 178 : -178, -168 - Math.floor(index / 2) * 300);
  }
  for (const [index, offer] of ITEM_OFFERS.entries()) {
    // Subtracting 1 centres the three items, at x = -237, 0 and 237.
    addCell(offer, itemCell(pictureOf(offer)), (index - 1) * 237, -768);
  }
  return page;
}

/** Opens the purchase popup with the contents and the number to buy. */
export function passExchange(offer: Offer, toQuests: () => void): GameWindow | undefined {
  const { node, parts } = exchangeLayout();
  const { name, gifts } = zhanlingDuihuanConfig[offer];
  let count = 1;
  const show = () => {
    const price = priceOf(offer, count);
    parts.count.count = count;
    parts.left.text = `可购买${count}/${remainingCount(offer)}`;
    parts.buyBtn.showPrice('coin', `${price.num}购买`, !canPay(price));
  };
  // Has no bounds of its own; `less` and `more` check them before they call it.
  const changeCount = (difference: number) => {
    count += difference;
    show();
  };
  node.title = name;
  parts.about.text = descriptionOf(offer);
  parts.contents.items = gifts;
  parts.count.less = () => count > 1 && changeCount(-1);
  // The player can select one more than they can pay for, to see how many coins are missing.
  parts.count.more = () => count < remainingCount(offer) && canPay(priceOf(offer, count)) && changeCount(1);
  parts.buyBtn.tapped = () => {
    if (checkConnect()) return;
    // When this returns gains, the coins are spent and the items granted and saved, so the rest
    // only displays the result.
    const gains = exchange(offer, count);
    if (gains) {
      GameAudio?.playEff('buy');
      Main.open('getGiftItem', gains, {
        named: true,
        prize: new Sprite(pictureOf(offer)),
        closed: () => tip('道具已放入背包'),
      });
      return node.close();
    }
    GameAudio?.playEff('refused');
    showMessage('战令币不足，提升战令等级可以获得战令币', 2);
    // The next popup opens from the callback of `close`, and gets `toQuests` for its own quest
    // button.
    node.close(() => Main.open('buyPassLevel', toQuests));
  };
  show();
  return node;
}
