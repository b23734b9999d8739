import { itemCount } from '../core/bag.ts';
import { canPay, NOT_ENOUGH } from '../core/costs.ts';
import type { SkinKind } from '../core/records.ts';
import { chosenSkin } from '../core/skins.ts';
import { pageTip } from '../core/tip.ts';
import { ITEM } from '../data/itemIds.ts';
import { SKINS } from '../data/skins.ts';
import { Node } from '../engine/node.ts';
import { tween } from '../engine/tween.ts';
import { GameAudio, Global, Main, PlayerInfo } from '../singletons.ts';
import { FullScreenWindow, type ScreenArea } from '../ui/fullScreenWindow.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { TOO_FEW_POINTS } from './refusals.ts';
import { SKIN_KINDS } from './skinRow.ts';
import { isHalfPrice, missingVip, ownedSkins, ownsSkin, skinPrice, wearSkin } from './skinRules.ts';
import { skinShopLayout } from './skinShopLayout.ts';
import { skinsLayout } from './skinsLayout.ts';
import type { StorePage } from './storeTabs.ts';

const KINDS = Object.keys(SKIN_KINDS) as SkinKind[];

/** The page with all skins, from which the skin shop opens. */
export const skinsTab: StorePage = {
  make(height) {
    const { node, parts } = skinsLayout(height);
    for (const kind of KINDS) {
      const row = parts[kind];
      row.tapped = () => Main.open('skin', kind);
      watchRecords(
        row,
        () => `${chosenSkin(kind)} ${ownedSkins(kind)}`,
        () => row.show(chosenSkin(kind), ownedSkins(kind)),
      );
    }
    return node;
  },
};

/** Creates the skin shop. A selected skin appears in the preview, a bought or changed one on the real battlefield. */
export function skin(first: SkinKind): GameWindow | undefined {
  let kind = first;
  /** Skins that the preview shows. */
  const previewed = Object.fromEntries(KINDS.map((each) => [each, chosenSkin(each)])) as Record<SkinKind, number>;

  /** Creates the content for a screen size. */
  function createShop(space: ScreenArea): Node {
    const { node, parts } = skinShopLayout(space);
    const { skin0, skin1, skin2, skin3, skin4, preview, title, tabs, buyBtn } = parts;
    const tiles = [skin0, skin1, skin2, skin3, skin4];

    const show = () => {
      title.text = SKIN_KINDS[kind];
      const isWorn = previewed[kind] === chosenSkin(kind);
      const actionText = ownsSkin(kind, previewed[kind]) ? '切换皮肤' : '购买皮肤';
      buyBtn.text = isWorn ? '正在使用' : actionText;
      buyBtn.colour = isWorn ? 'grey' : 'green';
      for (const [at, tile] of tiles.entries()) {
        const owned = ownsSkin(kind, at);
        const cost = skinPrice(kind, at);
        const ownedText = owned ? '已拥有' : '';
        tile.show(kind, at, SKINS[kind][at].name, at === chosenSkin(kind) ? '正在使用' : ownedText);
        tile.showPrice(cost.kind === 'item' ? `item/${cost.id}` : 'icon/diamond', String(cost.num), !canPay(cost));
        tile.vip = missingVip(kind, at);
        tile.isHalfPrice = !owned && isHalfPrice(at);
        tile.chosen = at === previewed[kind];
      }
    };
    for (const [at, tile] of tiles.entries()) {
      tile.tapped = () => {
        previewed[kind] = at;
        preview.show(kind, at);
        show();
      };
    }
    tabs.mark(KINDS.indexOf(kind));
    tabs.onChoose = (at) => {
      kind = KINDS[at];
      show();
    };
    for (const each of KINDS) preview.show(each, previewed[each]);
    parts.points.active = Global.payGame;
    watchRecords(
      parts.points,
      () => itemCount(ITEM.points),
      (count) => {
        parts.points.text = String(count);
      },
    );
    // Prices are red while the player can't pay them.
    watchRecords(node, () => `${PlayerInfo.userData.diamond} ${itemCount(ITEM.points)}`, show);
    buyBtn.tapped = () => {
      const skin = previewed[kind];
      const result = wearSkin(kind, skin);
      if (result === 'bought') tween(tiles[skin]).to(0.08, { scale: 1.12 }).to(0.2, { scale: 1 }, 'backOut').start();
      GameAudio?.playEff(result === 'bought' ? 'buy' : 'btn');
      const messages: Record<typeof result, string> = {
        bought: '购买成功',
        changed: '切换成功',
        worn: '当前正在使用，无需切换',
        short: skinPrice(kind, skin).kind === 'item' ? TOO_FEW_POINTS : NOT_ENOUGH.diamond,
        reserved: `该皮肤限定VIP${missingVip(kind, skin)}`,
      };
      pageTip(messages[result]);
      show();
    };
    parts.backBtn.tapped = () => shopWindow.close();
    return node;
  }

  const container = new Node('shop');
  const shopWindow = new FullScreenWindow(container, (space) => {
    for (const old of [...container.children]) old.destroy();
    container.add(createShop(space));
  });
  return shopWindow;
}
