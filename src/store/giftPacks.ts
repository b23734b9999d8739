import type { GiftPack } from '../contracts/store.ts';
import { kindOf } from '../core/cannonKinds.ts';
import { channelPrice } from '../core/channelPrice.ts';
import type { Gain } from '../core/gains.ts';
import { packSecondsLeft } from '../core/giftPacks.ts';
import { giftPacks } from '../data/giftPacks.ts';
import { PlayerInfo } from '../singletons.ts';
import { lookOf, nameInSentence } from '../ui/gainLook.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { giftPackLayout } from './giftPackLayout.ts';
import { sellForMoney } from './sellForMoney.ts';

/** Returns the name of a gain. Cannons also get their stars or their level. */
function titleOf(gain: Gain): string {
  const name = nameInSentence(gain);
  if (gain.kind !== 'cannon') return name;
  return gain.star ? `${gain.star}星${name}` : `${kindOf(gain.id).lv}级${name}`;
}

/** Creates the popup of a gift pack, which a feature offers for a limited time. */
export function giftPack(pack: GiftPack): GameWindow | undefined {
  const { node, parts } = giftPackLayout(() => packSecondsLeft(pack));
  const { title, goods, ends } = giftPacks[pack];
  const yuan = channelPrice(giftPacks[pack].yuan);
  node.title = title;
  // The amount of gold in the pack grows with the stage.
  watchRecords(
    node,
    () => PlayerInfo.userData.stage,
    () => {
      parts.goods.goods = goods.map((gain) => ({ ...lookOf(gain), times: true, name: titleOf(gain), bare: true }));
    },
  );
  watchRecords(
    node,
    () => packSecondsLeft(pack) > 0,
    (runs) => {
      for (const part of [parts.time, parts.timeNode]) part.active = runs;
    },
  );
  // If the time runs out while the popup is open, the player can still buy the pack. After the purchase `ends` is 0.
  watchRecords(
    node,
    () => PlayerInfo.userData[ends] === 0,
    (bought) => bought && node.close(),
  );
  sellForMoney(parts.buyBtn, pack, yuan, `￥${yuan} 开启礼包`);
  return node;
}
