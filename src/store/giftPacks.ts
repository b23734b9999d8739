import type { GiftPack } from '../contracts/store.ts';
import type { Gain } from '../core/gains.ts';
import { packLeft } from '../core/giftPacks.ts';
import { kindOf } from '../core/kinds.ts';
import { yuanHere } from '../core/yuan.ts';
import { giftPacks } from '../data/giftPacks.ts';
import { PlayerInfo } from '../singletons.ts';
import { follow } from '../ui/follow.ts';
import { lookOf, spokenName } from '../ui/gainLook.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import { sellForMoney } from './forMoney.ts';
import { giftPackPopup } from './giftPackPopup.ts';

/** Cannons by what makes them dear. */
function titleOf(gain: Gain): string {
  const name = spokenName(gain);
  if (gain.kind !== 'cannon') return name;
  return gain.star ? `${gain.star}星${name}` : `${kindOf(gain.id).lv}级${name}`;
}

/** What a feature offers for a while: all that is in it, how long it is to be had, and its price. */
export function giftPack(pack: GiftPack): GameWindow | undefined {
  const { node, parts } = giftPackPopup(() => packLeft(pack));
  const { title, goods, ends } = giftPacks[pack];
  const yuan = yuanHere(giftPacks[pack].yuan);
  node.title = title;
  // The gold in it grows with the stages.
  follow(
    node,
    () => PlayerInfo.userData.stage,
    () => {
      parts.goods.goods = goods.map((gain) => ({ ...lookOf(gain), times: true, name: titleOf(gain), bare: true }));
    },
  );
  follow(
    node,
    () => packLeft(pack) > 0,
    (runs) => {
      for (const part of [parts.time, parts.timeNode]) part.active = runs;
    },
  );
  // Whoever opened it in its last seconds may still buy it; bought, its end is 0.
  follow(
    node,
    () => PlayerInfo.userData[ends] === 0,
    (bought) => bought && node.close(),
  );
  sellForMoney(parts.buyBtn, pack, yuan, `￥${yuan} 开启礼包`);
  return node;
}
