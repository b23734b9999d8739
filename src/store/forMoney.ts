import type { Goods } from '../contracts/store.ts';
import type { BuyButton } from '../ui/buyButton.ts';
import { follow } from '../ui/follow.ts';
import { order } from './orders/order.ts';
import { closedYet } from './orders/sold.ts';

/** Makes a button sell goods for money. Until the player can use them, it tells when they unlock. */
export function sellForMoney(button: BuyButton, goods: Goods, yuan: number, price = `${yuan}元`): void {
  button.tapped = () => order(goods, yuan);
  follow(
    button,
    () => closedYet(goods, yuan) ?? price,
    (text) => button.ask(text === price ? 'money' : 'taken', text),
  );
}
