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
import type { Button } from '../ui/button.ts';
import type { Counter } from '../ui/counter.ts';
import { FullScreenWindow, type ScreenArea } from '../ui/fullScreenWindow.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { TOO_FEW_POINTS } from './refusals.ts';
import { SKIN_KINDS } from './skinRow.ts';
import { isHalfPrice, missingVip, ownedSkins, ownsSkin, skinPrice, wearSkin } from './skinRules.ts';
import { skinShopLayout } from './skinShopLayout.ts';
import { skinsLayout } from './skinsLayout.ts';
import type { SkinTile } from './skinTile.ts';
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

/** The tab that is open in the skin shop, and the skins that the preview shows. */
interface Selection {
  kind: SkinKind;
  previewed: Record<SkinKind, number>;
}

function showTile(tile: SkinTile, kind: SkinKind, skin: number): void {
  const owned = ownsSkin(kind, skin);
  const cost = skinPrice(kind, skin);
  const ownedText = owned ? '已拥有' : '';
  tile.show(kind, skin, SKINS[kind][skin].name, skin === chosenSkin(kind) ? '正在使用' : ownedText);
  tile.showPrice(cost.kind === 'item' ? `item/${cost.id}` : 'icon/diamond', String(cost.num), !canPay(cost));
  tile.vip = missingVip(kind, skin);
  tile.isHalfPrice = !owned && isHalfPrice(skin);
}

/** Shows on the button whether the player can buy the skin, change to it, or already wears it. */
function showAction(button: Button, kind: SkinKind, skin: number): void {
  const isWorn = skin === chosenSkin(kind);
  const actionText = ownsSkin(kind, skin) ? '切换皮肤' : '购买皮肤';
  button.text = isWorn ? '正在使用' : actionText;
  button.colour = isWorn ? 'grey' : 'green';
}

/** Buys a skin or changes to it, and tells the player the result. */
function buyOrWear(kind: SkinKind, skin: number, tile: SkinTile): void {
  const result = wearSkin(kind, skin);
  if (result === 'bought') tween(tile).to(0.08, { scale: 1.12 }).to(0.2, { scale: 1 }, 'backOut').start();
  GameAudio?.playEff(result === 'bought' ? 'buy' : 'btn');
  const messages: Record<typeof result, string> = {
    bought: '购买成功',
    changed: '切换成功',
    worn: '当前正在使用，无需切换',
    unaffordable: skinPrice(kind, skin).kind === 'item' ? TOO_FEW_POINTS : NOT_ENOUGH.diamond,
    reserved: `该皮肤限定VIP${missingVip(kind, skin)}`,
  };
  pageTip(messages[result]);
}

/** Shows the player's points, with which some skins are paid. */
function showPoints(counter: Counter): void {
  counter.active = Global.payGame;
  watchRecords(
    counter,
    () => itemCount(ITEM.points),
    (count) => {
      counter.text = String(count);
    },
  );
}

/** Creates the content of the skin shop for a screen size. */
function createShop(space: ScreenArea, selection: Selection, close: () => void): Node {
  const { node, parts } = skinShopLayout(space);
  const { skin0, skin1, skin2, skin3, skin4, preview, title, tabs, buyBtn } = parts;
  const tiles = [skin0, skin1, skin2, skin3, skin4];
  const { previewed } = selection;

  const show = () => {
    const { kind } = selection;
    title.text = SKIN_KINDS[kind];
    showAction(buyBtn, kind, previewed[kind]);
    for (const [at, tile] of tiles.entries()) {
      showTile(tile, kind, at);
      tile.chosen = at === previewed[kind];
    }
  };
  for (const [at, tile] of tiles.entries()) {
    tile.tapped = () => {
      previewed[selection.kind] = at;
      preview.show(selection.kind, at);
      show();
    };
  }
  tabs.mark(KINDS.indexOf(selection.kind));
  tabs.onChoose = (at) => {
    selection.kind = KINDS[at];
    show();
  };
  for (const kind of KINDS) preview.show(kind, previewed[kind]);
  showPoints(parts.points);
  // Prices are red while the player can't pay them.
  watchRecords(node, () => `${PlayerInfo.userData.diamond} ${itemCount(ITEM.points)}`, show);
  buyBtn.tapped = () => {
    const skin = previewed[selection.kind];
    buyOrWear(selection.kind, skin, tiles[skin]);
    show();
  };
  parts.backBtn.tapped = close;
  return node;
}

/** Creates the skin shop. A selected skin appears in the preview, a bought or changed one on the real battlefield. */
export function skin(kind: SkinKind): GameWindow | undefined {
  const previewed = Object.fromEntries(KINDS.map((each) => [each, chosenSkin(each)])) as Record<SkinKind, number>;
  // The selection stays when the shop is created again for another screen size.
  const selection: Selection = { kind, previewed };
  const container = new Node('shop');
  const shopWindow = new FullScreenWindow(container, (space) => {
    for (const old of [...container.children]) old.destroy();
    container.add(createShop(space, selection, () => shopWindow.close()));
  });
  return shopWindow;
}
