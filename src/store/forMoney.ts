import type { Goods } from '../contracts/store.ts';
import type { BuyButton } from '../ui/buyButton.ts';
import { follow } from '../ui/follow.ts';
import { order } from './orders/order.ts';
import { closedYet } from './orders/sold.ts';

/** Lets a button sell goods for money; until somebody can use them it says from when on. */
export function sellForMoney(button: BuyButton, goods: Goods, yuan: number, price = `${yuan}元`): void {
  button.tapped = () => order(goods, yuan);
  follow(
    button,
    () => closedYet(goods, yuan) ?? price,
    (text) => button.ask(text === price ? 'money' : 'taken', text),
  );
}
