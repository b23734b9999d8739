import type { GiftPack } from '../contracts/store.ts';
import { packLeft, seePack } from '../core/giftPacks.ts';
import { eachTick } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { Main } from '../singletons.ts';
import { Countdown } from './countdown.ts';

type PackButton = Node & { tapped: () => void; point: boolean; badge?: Node };

/** Lets a button lead to the pack that its room offers: it stands there as long as the offer. Call it when the room opens. */
export function keepPackButton(button: PackButton, pack: GiftPack): void {
  seePack(pack);
  const { badge } = button;
  // Round buttons stand at the edge of the screen.
  (badge ?? button).add(new Countdown(() => packLeft(pack), 'brief', badge ? { size: 18 } : { prefix: '超值礼包 ' }));
  button.point = true;
  button.tapped = () => {
    button.point = false;
    Main.open('giftPack', pack);
  };
  const show = () => {
    button.active = packLeft(pack) > 0;
  };
  show();
  eachTick(button.parent!, show);
}
