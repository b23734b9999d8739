import type { WindowKind } from '../contracts/windows.ts';
import { cannonId } from '../core/cannonKinds.ts';
import { randomCannonType, randomChestLevel } from '../core/cannonRules.ts';
import { grant } from '../core/gains.ts';
import { cannonsOnFullerTab } from '../core/pieces.ts';
import { after } from '../engine/clock.ts';
import { Label } from '../engine/label.ts';
import type { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { stopTweens, tween } from '../engine/tween.ts';
import { AD, GameAudio, Global, Guide, game, Main, PlayerInfo } from '../singletons.ts';
import { flyToPlaces, showTakeButton } from '../ui/flyToPlaces.ts';
import { GameWindow } from '../ui/gameWindow.ts';
import { onColour } from '../ui/style.ts';
import { onTap } from '../ui/tap.ts';
import { playOpening } from './chestAnimation.ts';
import { type ChestGoods, chestCard } from './chestCard.ts';
import { chestLayout } from './chestLayout.ts';
import { arrangeCards } from './chestResults.ts';

/**
 * Pictures of a small and a large chest, names of an extra item (for a video, and in a crazy state), and size and
 * distances of the result cards.
 */
const LOOKS = {
  pao: { small: 'wood', large: 'gold', videoItem: '炮塔', crazyItem: '炮台', size: 147, stepX: 167, stepY: 190 },
  stone: { small: 'silver', large: 'magic', videoItem: '符文', crazyItem: '符文', size: 170, stepX: 170, stepY: 200 },
} as const;

const CRAZY_NAMES = ['', '半狂状态', '疯狂状态'] as const;

const nameOf = (goods: ChestGoods, id: number): string =>
  (goods === 'pao' ? Main.getAttrById(id) : Main.getStoneAttrById(id))?.name ?? '';

/** Adds a pulsing light behind a card. */
function shine(card: Node): void {
  const light = card.add(new Sprite('fx/flash'), 0);
  const scale = (2.4 * card.width) / (light.width || 1);
  light.scale = scale;
  tween(light)
    .to(0.6, { scale: 0.8 * scale }, 'sineInOut')
    .to(0.6, { scale }, 'sineInOut')
    .repeat()
    .start();
}

/** Vertical position of the open chest, where the cards come out. */
const CHEST_Y = -170;

/** Counts equal items. Sorts cannons by level, which is the last two digits of their ids, and runes by id. */
function countItems(drawn: readonly number[]): [id: number, num: number][] {
  const counts = new Map<number, number>();
  for (const id of drawn) counts.set(id, (counts.get(id) ?? 0) + 1);
  return [...counts].sort(([a], [b]) => (a % 100) - (b % 100) || a - b);
}

/** Grants random light or shadow cannons of level 5 to 10 and returns their ids. */
function grantExtraCannons(count: number): number[] {
  const ids = Array.from({ length: count }, () => cannonId(randomCannonType(), randomChestLevel()));
  grant(ids.map((id) => ({ kind: 'cannon', id, num: 1 })));
  return ids;
}

/** Returns whether this number of light or shadow cannons fits on the merge board. */
const fitsOnBoard = (count: number): boolean =>
  cannonsOnFullerTab(PlayerInfo.boxData) + count <= 3 * Global.composeFullNum;

export interface ChestOptions {
  /** Grants this number of extra items for a video and returns their ids. The default grants cannons. */
  grantExtra?(count: number): readonly number[];
  closed?(): void;
}

/**
 * Window in which drawn items come out of a chest one by one. They are already granted, so the player can skip the show
 * at any time.
 */
export const getItemNode: WindowKind<[goods: ChestGoods, drawn: readonly number[], options?: ChestOptions]> = {
  bundles: ['shared', 'growth'],
  fullScreen: true,
  make(goods, drawn, { grantExtra = grantExtraCannons, closed } = {}) {
    const node = new GameWindow();
    const layout = chestLayout();
    const { parts } = layout;
    const { boxSp, itemBgSp, listNode, getBtnNode, adBtnNode } = parts;
    node.add(layout.node);
    if (closed) node.onClosed(closed);

    const look = LOOKS[goods];
    const isLarge = drawn.length >= 10;
    const chest = isLarge ? look.large : look.small;
    const extraCount = isLarge ? 2 : 1;
    const place = `${goods === 'pao' ? 'morePao' : 'moreStone'}${extraCount}` as const;
    AD.bannerSence = place;
    /** Id of the best cannon: the main prize of a large chest. */
    const mainPrize = isLarge && goods === 'pao' ? countItems(drawn).at(-1)![0] : undefined;
    const crazy = game.getCreazyType();
    let index = 0;
    let isOpening = false;
    /** Whether the player tapped during the animation. The next item then follows at once. */
    let opensNextAtOnce = false;

    const showRemaining = () => {
      parts.lastNumLb.text = `剩余${drawn.length - index}次`;
      parts.boxTip.active = index < drawn.length;
    };

    function createCard(id: number, size: number, amount = ''): Node {
      const card = chestCard(goods, id, size, amount);
      if (id === mainPrize) shine(card);
      return card;
    }

    function openNext(): void {
      opensNextAtOnce = isOpening;
      if (isOpening || index === drawn.length) return;
      isOpening = true;
      stopTweens(boxSp);
      const id = drawn[index++];
      for (const part of [...itemBgSp.children]) part.destroy();
      itemBgSp.add(createCard(id, 190));
      itemBgSp.add(new Label(nameOf(goods, id), onColour(44))).y = 132;
      showRemaining();
      playOpening(parts, chest, {
        onOpen: () => GameAudio?.playEff('giftOut'),
        onEnd() {
          isOpening = false;
          if (index === drawn.length) after(0.5, showAll);
          else if (opensNextAtOnce) openNext();
        },
      });
    }

    /** Shows all drawn items together and returns their cards. */
    function showCards(ids: readonly number[]): Node[] {
      for (const card of [...listNode.children]) card.destroy();
      const cards = countItems(ids).map(([id, num]) =>
        listNode.add(createCard(id, look.size, id === mainPrize ? '' : `x${num}`)),
      );
      arrangeCards(listNode, look, mainPrize !== undefined);
      return cards;
    }

    function showAll(): void {
      if (node.destroyed || parts.resuletNode.active) return;
      stopTweens(boxSp);
      parts.chest.active = false;
      parts.resuletNode.active = true;
      const cards = showCards(drawn);
      // In a crazy state there is an extra item, except in large cannon chests and in the tutorial. The tip appears
      // over the open chest, where it covers no cards.
      if (crazy && (goods === 'stone' || !isLarge) && Guide?.lesson !== 'runes')
        Main.showFlowTip(`${CRAZY_NAMES[crazy]}-额外获得${look.crazyItem}`, undefined, -300, 60);
      parts.takeNode.active = false;
      // Only after a skip: otherwise the sound was played for each item.
      if (index < drawn.length) GameAudio?.playEff('giftOut');
      node.busy = true;
      node.skipAnimation = flyToPlaces(cards, { x: 0, y: (CHEST_Y - listNode.y) / listNode.scale }, () => {
        parts.light.celebrate();
        if (isLarge) GameAudio?.playEff('prize');
        showTakeButton(parts.takeNode);
        node.busy = false;
      });
    }

    /** Grants the extra items, once for each chest. */
    function claimExtra(): void {
      if (!adBtnNode.enabled) return;
      adBtnNode.enabled = false;
      const extra = grantExtra(extraCount);
      const all = [...drawn, ...extra];
      const cards = showCards(all);
      GameAudio?.playEff('giftOut');
      parts.light.celebrate();
      // Let the cards of the extra items drop into their places.
      for (const [at, [id]] of countItems(all).entries()) {
        if (!extra.includes(id)) continue;
        const { scale } = cards[at];
        cards[at].scale = 3 * scale;
        tween(cards[at]).to(0.3, { scale }, 'quadOut').start();
      }
    }

    boxSp.picture = `chest/${chest}/0`;
    parts.openSp.picture = `chest/${chest}/2`;
    showRemaining();
    // Shake the closed chest from time to time.
    const shake = tween(boxSp).wait(1.6);
    for (const angle of [-3, 3, -3, 2, 0]) shake.to(0.07, { angle }, 'sineInOut');
    shake.repeat().start();
    tween(parts.boxTip).to(0.8, { scale: 1.06 }, 'sineInOut').to(0.8, { scale: 1 }, 'sineInOut').repeat().start();
    // Taps all around the chest open it too.
    boxSp.touchPad = 300;
    onTap(boxSp, openNext, { pressed: () => {} });
    parts.skipBtn.tapped = showAll;
    getBtnNode.tapped = () => node.close();
    adBtnNode.sellForVideo(claimExtra, { place, text: `额外${extraCount > 1 ? '两' : '一'}个${look.videoItem}` });
    adBtnNode.enabled = goods === 'stone' || fitsOnBoard(extraCount);
    if (Global.payGame || crazy) {
      adBtnNode.active = false;
      getBtnNode.x = 0;
    }
    return node;
  },
};
