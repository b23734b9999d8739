import type { GiftPack } from '../contracts/store.ts';
import { markPackSeen, packSecondsLeft } from '../core/giftPacks.ts';
import { eachTick } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { Main } from '../singletons.ts';
import { Countdown } from './countdown.ts';

type PackButton = Node & { tapped: () => void; redDot: boolean; badge?: Node };

/** Makes a button open a gift pack, and shows it only while the pack is on offer. Call this when its window opens. */
export function setUpPackButton(button: PackButton, pack: GiftPack): void {
  markPackSeen(pack);
  const { badge } = button;
  // Round buttons at the edge of the screen have little space, so they show only the time.
  (badge ?? button).add(
    new Countdown(() => packSecondsLeft(pack), 'brief', badge ? { size: 18 } : { prefix: '超值礼包 ' }),
  );
  button.redDot = true;
  button.tapped = () => {
    button.redDot = false;
    Main.open('giftPack', pack);
  };
  const update = () => {
    button.active = packSecondsLeft(pack) > 0;
  };
  update();
  eachTick(button.parent!, update);
}
