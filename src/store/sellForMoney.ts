import type { Goods } from '../contracts/store.ts';
import type { BuyButton } from '../ui/buyButton.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { order } from './orders/order.ts';
import { orderLockedReason } from './orders/orderContents.ts';

/** Makes a button sell goods for money. Until the player can use them, it tells when they unlock. */
export function sellForMoney(button: BuyButton, goods: Goods, yuan: number, price = `${yuan}元`): void {
  button.tapped = () => order(goods, yuan);
  watchRecords(
    button,
    () => orderLockedReason(goods, yuan) ?? price,
    (text) => button.showPrice(text === price ? 'money' : 'unavailable', text),
  );
}
