/*
 * Offers chests of runes in a popup, with one button and one price for each. A successful purchase
 * closes the popup and passes the drawn ids on; a refused one leaves it open with a sound and a
 * tip. A watcher on runeState keeps the displayed costs and the ticket counter current.
 */
import { held } from '../../core/bag.ts';
import { checkConnect } from '../../core/connection.ts';
import { NOT_ENOUGH } from '../../core/costs.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { GameAudio, Main } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { buyRunes, CHESTS, chestCost, drawRunes } from './draws.ts';
import { drawPopup } from './runePopups.ts';
import { ownedCrystals, runeState } from './runeTexts.ts';

/** The large chests are only shown to players who can pay for the smaller of the two. */
const SMALLEST_LARGE_CHEST = CHESTS[2];

/** Opens the popup that sells chests of runes for tickets or crystals. */
export function stoneBuyNode(): GameWindow | undefined {
  const { node, parts } = drawPopup(
    ownedCrystals() >= SMALLEST_LARGE_CHEST.price || held(ITEM.runeTicket) >= SMALLEST_LARGE_CHEST.count,
  );
  const { oneBtn, tenBtn, fiftyBtn, hundredBtn, onePrice, tenPrice, fiftyPrice, hundredPrice } = parts;
  const prices = [onePrice, tenPrice, fiftyPrice, hundredPrice];
  const buttons = [oneBtn, tenBtn, fiftyBtn, hundredBtn];
  for (const [index, offer] of CHESTS.entries()) {
    // checkConnect comes last in the condition, so it runs only for a chest of several runes
    // priced in gems.
    buttons[index].tapped = () => {
      // Only large purchases with crystals need a working connection.
      if (offer.count > 1 && chestCost(offer).kind === 'gem' && checkConnect()) return;
      // Payment and drawing both happen here, before the popup closes, so the next window receives
      // runes that are already in the save. Only undefined means a refusal.
      const drawn = buyRunes(offer);
      if (drawn) {
        GameAudio?.playEff('buy');
        // drawRunes adds runes without charging for them.
        node.close(() => Main.open('getItemNode', 'stone', drawn, { more: drawRunes }));
      } else {
        GameAudio?.playEff('refused');
        tip(NOT_ENOUGH.gem);
      }
    };
  }
  watchRecords(node, runeState, () => {
    for (const [index, offer] of CHESTS.entries()) {
      // Worked out anew on each update, because a changed ticket count can switch a chest between
      // tickets and gems.
      const cost = chestCost(offer);
      const ticket = cost.kind === 'item';
      prices[index].icon = ticket ? `item/${cost.id}` : 'icon/gem';
      prices[index].text = String(cost.num);
      prices[index].short = !ticket && ownedCrystals() < offer.price;
      buttons[index].text = `${ticket ? '兑换' : '购买'}${offer.count}个`;
    }
    parts.tickets.active = held(ITEM.runeTicket) > 0;
    parts.tickets.text = `剩余${held(ITEM.runeTicket)}`;
  });
  return node;
}
