import type { WindowKind } from '../../contracts/windows.ts';
import { itemCount } from '../../core/bag.ts';
import { decodeNum } from '../../core/encoding.ts';
import type { Bag, BagEntry } from '../../core/records.ts';
import { ITEM } from '../../data/itemIds.ts';
import { itemConfig } from '../../data/items.ts';
import { Global, Main, PlayerInfo } from '../../singletons.ts';
import { lookOf } from '../../ui/gainLook.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { arrangeBag, bagLayout } from './bagLayout.ts';

interface Content {
  id: number;
  num: number;
  lv?: string;
}

/** Contents of each tab. Crystals and pet equipment have their own windows. */
const TABS: readonly ((bag: Bag) => Bag[keyof Bag])[] = [
  ({ items, boxs, equips }) => [...items, ...boxs, ...equips.filter(({ id }) => Number(id) === ITEM.book)],
  ({ items }) => items,
  ({ boxs }) => boxs,
];
const CHESTS = 2;

/** The tab that was chosen last. The window reopens with it. */
let lastTab = 0;

/**
 * Items listed in front: tower fragments, which are stored outside the bag, and points. In the video
 * edition, points only appear where the player can spend them.
 */
const itemsInFront = (): number[] => [
  ...(itemCount(ITEM.fragment) > 0 ? [ITEM.fragment] : []),
  ...(Global.payGame ? [ITEM.points] : []),
];

function contents(tab: number): Content[] {
  const listed = (TABS[tab](PlayerInfo.userData.bag) as BagEntry[])
    .map(({ id, num, lv }) => ({ id: Number(id), num: decodeNum(num), lv }))
    .filter(({ id, num }) => id !== ITEM.points && num > 0 && itemConfig[id]);
  return tab === CHESTS ? listed : [...itemsInFront().map((id) => ({ id, num: itemCount(id) })), ...listed];
}

/** The bag with all items of the player. A tap on an item opens its details. */
export const bagNode: WindowKind = {
  bundles: ['shared'],
  button: 'bag',
  make() {
    const { node, parts } = bagLayout(({ id, lv }) => Main.open('itemDetailsNode', id, lv));
    const show = () => {
      const shown = contents(lastTab);
      parts.list.items = shown.map(({ id, num, lv }) => {
        const { picture = '', grade = 0 } = lookOf({ kind: 'item', id, num, lv });
        return { id, lv, picture, grade, count: num };
      });
      parts.empty.active = shown.length === 0;
      arrangeBag(parts, contents(0).length === 0);
    };
    node.tabs!.mark(lastTab);
    node.tabs!.onChoose = (tab) => {
      lastTab = tab;
      parts.list.offset = 0;
      show();
    };
    watchRecords(node, () => JSON.stringify(contents(lastTab)), show);
    return node;
  },
};
