import type { WindowKind } from '../contracts/windows.ts';
import { cannonId } from '../core/cannonKinds.ts';
import { randomCannonType, randomChestLevel } from '../core/cannonRules.ts';
import { grant } from '../core/gains.ts';
import { cannonsOnFullerTab } from '../core/pieces.ts';
import { tip } from '../core/tip.ts';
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
import { type ChestParts, chestLayout } from './chestLayout.ts';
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

/** Returns whether this number of light or shadow cannons fits into the merge grid. */
const fitsInGrid = (count: number): boolean =>
  cannonsOnFullerTab(PlayerInfo.boxData) + count <= 3 * Global.composeFullNum;

/** Collects what the window shows for a number of drawn items. */
function describeChest(goods: ChestGoods, drawn: readonly number[]) {
  const look = LOOKS[goods];
  const isLarge = drawn.length >= 10;
  const extraCount = isLarge ? 2 : 1;
  return {
    goods,
    drawn,
    look,
    isLarge,
    picture: isLarge ? look.large : look.small,
    /** Number of extra items for a video. */
    extraCount,
    /** Place of that video in the advertising settings. */
    videoPlace: `${goods === 'pao' ? 'morePao' : 'moreStone'}${extraCount}`,
    /** Id of the best cannon: the main prize of a large chest. */
    mainPrize: isLarge && goods === 'pao' ? countItems(drawn).at(-1)![0] : undefined,
    crazy: game.getCreazyType(),
  } as const;
}

type Chest = ReturnType<typeof describeChest>;

function createCard({ goods, mainPrize }: Chest, id: number, size: number, amount = ''): Node {
  const card = chestCard(goods, id, size, amount);
  if (id === mainPrize) shine(card);
  return card;
}

/** Shows items together, with equal items on one card. Returns the cards by item id. */
function showCards(chest: Chest, list: Node, ids: readonly number[]): Map<number, Node> {
  const { look, mainPrize } = chest;
  for (const card of [...list.children]) card.destroy();
  const cards = new Map<number, Node>();
  for (const [id, num] of countItems(ids))
    cards.set(id, list.add(createCard(chest, id, look.size, id === mainPrize ? '' : `x${num}`)));
  arrangeCards(list, look, mainPrize !== undefined);
  return cards;
}

/** Opens the chest once for each drawn item. */
class ChestOpener {
  readonly #chest: Chest;
  readonly #parts: ChestParts;
  readonly #onAllOpened: () => void;
  #opened = 0;
  #isOpening = false;
  /** Whether the player tapped during the animation. The next item then follows at once. */
  #opensNextAtOnce = false;

  /** `onAllOpened` is called shortly after the last item has appeared. */
  constructor(chest: Chest, parts: ChestParts, onAllOpened: () => void) {
    this.#chest = chest;
    this.#parts = parts;
    this.#onAllOpened = onAllOpened;
    this.#showRemaining();
  }

  /** Number of items that are still in the chest. */
  get remaining(): number {
    return this.#chest.drawn.length - this.#opened;
  }

  openNext(): void {
    this.#opensNextAtOnce = this.#isOpening;
    if (this.#isOpening || this.remaining === 0) return;
    this.#isOpening = true;
    stopTweens(this.#parts.boxSp);
    this.#showItem(this.#chest.drawn[this.#opened++]);
    this.#showRemaining();
    playOpening(this.#parts, this.#chest.picture, {
      onOpen: () => GameAudio?.playEff('giftOut'),
      onEnd: () => {
        this.#isOpening = false;
        if (this.remaining === 0) after(0.5, this.#onAllOpened);
        else if (this.#opensNextAtOnce) this.openNext();
      },
    });
  }

  #showItem(id: number): void {
    const { itemBgSp } = this.#parts;
    for (const part of [...itemBgSp.children]) part.destroy();
    itemBgSp.add(createCard(this.#chest, id, 190));
    itemBgSp.add(new Label(nameOf(this.#chest.goods, id), onColour(44))).y = 132;
  }

  #showRemaining(): void {
    this.#parts.lastNumLb.text = `剩余${this.remaining}次`;
    this.#parts.boxTip.active = this.remaining > 0;
  }
}

/** Shakes the closed chest from time to time, and lets the text below it pulse. */
function animateClosedChest({ boxSp, boxTip }: ChestParts): void {
  const shake = tween(boxSp).wait(1.6);
  for (const angle of [-3, 3, -3, 2, 0]) shake.to(0.07, { angle }, 'sineInOut');
  shake.repeat().start();
  tween(boxTip).to(0.8, { scale: 1.06 }, 'sineInOut').to(0.8, { scale: 1 }, 'sineInOut').repeat().start();
}

/**
 * Tells the player about the extra item of a crazy state. There is none in large cannon chests and in the tutorial. The
 * tip appears over the open chest, where it covers no cards.
 */
function showCrazyTip({ crazy, goods, isLarge, look }: Chest): void {
  if (crazy && (goods === 'stone' || !isLarge) && Guide?.lesson !== 'runes')
    tip(`${CRAZY_NAMES[crazy]}-额外获得${look.crazyItem}`, { startY: -300, rise: 60 });
}

/** Lets all drawn items fly out of the chest to their places, then shows the buttons. */
function showResults(window: GameWindow, parts: ChestParts, chest: Chest, isSkipped: boolean): void {
  const { listNode, takeNode } = parts;
  stopTweens(parts.boxSp);
  parts.chest.active = false;
  parts.resuletNode.active = true;
  const cards = showCards(chest, listNode, chest.drawn);
  showCrazyTip(chest);
  takeNode.active = false;
  // Only after a skip: otherwise the sound was played for each item.
  if (isSkipped) GameAudio?.playEff('giftOut');
  window.busy = true;
  const from = { x: 0, y: (CHEST_Y - listNode.y) / listNode.scale };
  window.skipAnimation = flyToPlaces([...cards.values()], from, () => {
    parts.light.celebrate();
    if (chest.isLarge) GameAudio?.playEff('prize');
    showTakeButton(takeNode);
    window.busy = false;
  });
}

/** Adds the extra items to the results. Their cards drop into their places. */
function showExtra(parts: ChestParts, chest: Chest, extra: readonly number[]): void {
  const cards = showCards(chest, parts.listNode, [...chest.drawn, ...extra]);
  GameAudio?.playEff('giftOut');
  parts.light.celebrate();
  for (const [id, card] of cards) {
    if (!extra.includes(id)) continue;
    const { scale } = card;
    card.scale = 3 * scale;
    tween(card).to(0.3, { scale }, 'quadOut').start();
  }
}

/** Offers extra items for a video, once for each chest. */
function offerExtra(parts: ChestParts, chest: Chest, grantExtra: (count: number) => readonly number[]): void {
  const { adBtnNode, getBtnNode } = parts;
  const { goods, look, extraCount, videoPlace, crazy } = chest;
  const claim = () => {
    if (!adBtnNode.enabled) return;
    adBtnNode.enabled = false;
    showExtra(parts, chest, grantExtra(extraCount));
  };
  adBtnNode.sellForVideo(claim, { place: videoPlace, text: `额外${extraCount > 1 ? '两' : '一'}个${look.videoItem}` });
  adBtnNode.enabled = goods === 'stone' || fitsInGrid(extraCount);
  if (Global.payGame || crazy) {
    adBtnNode.active = false;
    getBtnNode.x = 0;
  }
}

interface ChestOptions {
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
    const { boxSp, openSp, skipBtn, getBtnNode } = parts;
    node.add(layout.node);
    if (closed) node.onClosed(closed);

    const chest = describeChest(goods, drawn);
    AD.bannerSence = chest.videoPlace;
    boxSp.picture = `chest/${chest.picture}/0`;
    openSp.picture = `chest/${chest.picture}/2`;
    const showAll = () => {
      if (node.destroyed || parts.resuletNode.active) return;
      showResults(node, parts, chest, opener.remaining > 0);
    };
    const opener = new ChestOpener(chest, parts, showAll);
    animateClosedChest(parts);
    // Taps all around the chest open it too.
    boxSp.touchPad = 300;
    onTap(boxSp, () => opener.openNext(), { pressed: () => {} });
    skipBtn.tapped = showAll;
    getBtnNode.tapped = () => node.close();
    offerExtra(parts, chest, grantExtra);
    return node;
  },
};
