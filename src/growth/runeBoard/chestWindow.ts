/*
 * Sells the four chests in a popup and hands the drawn runes to the window that presents them.
 * Prices and captions are refreshed by a watcher on runeState, while a tap works out the cost
 * again before it pays.
 */
import { itemCount } from '../../core/bag.ts';
import { checkConnect } from '../../core/connection.ts';
import { canPay, NOT_ENOUGH } from '../../core/costs.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { GameAudio, Main } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { buyRunes, CHESTS, chestCost, drawRunes } from './chests.ts';
import { chestPopup } from './runePopups.ts';
import { ownedGems, runeState } from './runeTexts.ts';

/** The large chests are only shown to players who can pay for the smaller of the two. */
const SMALLER_LARGE_CHEST = CHESTS[2];

/** Opens the popup that sells chests of runes for tickets or gems. */
export function stoneBuyNode(): GameWindow | undefined {
  const { price, count } = SMALLER_LARGE_CHEST;
  // Decided once on opening: 13500 gems or 50 tickets are enough. Later changes of the balance
  // reach only the prices, captions and ticket counter.
  const { node, parts } = chestPopup(ownedGems() >= price || itemCount(ITEM.runeTicket) >= count);
  const { oneBtn, tenBtn, fiftyBtn, hundredBtn, onePrice, tenPrice, fiftyPrice, hundredPrice } = parts;
  const prices = [onePrice, tenPrice, fiftyPrice, hundredPrice];
  const buttons = [oneBtn, tenBtn, fiftyBtn, hundredBtn];
  for (const [index, chest] of CHESTS.entries()) {
    // Buttons and prices are matched to CHESTS by index, so all three must keep the same order.
    buttons[index].tapped = () => {
      // Only large purchases with gems need a working connection.
      if (chest.count > 1 && chestCost(chest).kind === 'gem' && checkConnect()) return;
      const drawn = buyRunes(chest);
      if (drawn) {
        GameAudio?.playEff('buy');
        node.close(() => Main.open('getItemNode', 'stone', drawn, { grantExtra: drawRunes }));
      } else {
        GameAudio?.playEff('refused');
        // chestCost asks for tickets only when enough are held, so a refusal concerns gems.
        tip(NOT_ENOUGH.gem);
      }
    };
  }
  watchRecords(node, runeState, () => {
    for (const [index, chest] of CHESTS.entries()) {
      // With 12 tickets, the chest of 10 costs 10 tickets, while the chest of 50 still costs 13500
      // gems.
      const cost = chestCost(chest);
      const costsTickets = cost.kind === 'item';
      prices[index].icon = costsTickets ? `item/${cost.id}` : 'icon/gem';
      prices[index].text = String(cost.num);
      prices[index].unaffordable = !canPay(cost);
      buttons[index].text = `${costsTickets ? '兑换' : '购买'}${chest.count}个`;
    }
    parts.tickets.active = itemCount(ITEM.runeTicket) > 0;
    parts.tickets.text = `剩余${itemCount(ITEM.runeTicket)}`;
  });
  return node;
}
