/*
 * Opens the popup that feeds the pet, and the help text about pets. Tapping a row stores its
 * index, and holding the feed button spends one item of that row through `feed`, then hands the
 * item and its cell to `onFed` for the flight. Counts and satiety aren't set by the button itself:
 * they follow the player's records through watchers.
 */
import { itemCount } from '../core/bag.ts';
import { decodeNum } from '../core/encoding.ts';
import { tip } from '../core/tip.ts';
import { ITEM } from '../data/itemIds.ts';
import type { Node } from '../engine/node.ts';
import { host } from '../host/index.ts';
import { Main, PlayerInfo } from '../singletons.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import { onHold } from '../ui/hold.ts';
import { onTap } from '../ui/tap.ts';
import { type Paragraphs, TextPopup } from '../ui/textPopup.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { FOODS, feedPopup } from './petPopups.ts';
import { feed } from './petUpgrades.ts';

/* 喂食: feeding */

/** Margin below the popup. */
const MARGIN = 40;

/** Index of the selected food. The popup remembers it when it opens again. */
let selected = 0;

/** Opens the feeding popup. `onFed` is called for each food, with the cell from which it should fly to the pet. */
export function petFood(onFed: (item: number, from: Node) => void): GameWindow | undefined {
  const { node, parts } = feedPopup();
  const { height } = Main.node;
  node.bg.y = (node.height - height) / 2 + MARGIN + host.system.bottomInset(height);
  // The index of a row is also its index in `FOODS`, so both lists must keep the same order.
  const rows = [
    { row: parts.bread, frame: parts.breadChosen, cell: parts.breadCell, count: parts.breadCount },
    { row: parts.cake, frame: parts.cakeChosen, cell: parts.cakeCell, count: parts.cakeCount },
    { row: parts.pill, frame: parts.pillChosen, cell: parts.pillCell, count: parts.pillCount },
  ];
  const countOf = (index: number): number => itemCount(FOODS[index].item);
  const select = (food: number): void => {
    selected = food;
    rows.forEach(({ frame }, index) => {
      frame.active = index === food;
    });
  };
  rows.forEach(({ row, count }, index) => {
    onTap(row, () => select(index), { pressed: () => {} });
    watchRecords(
      row,
      () => countOf(index),
      (left) => {
        count.text = `x${left}`;
      },
    );
  });
  // Marks the remembered row, as only `select` switches the frames.
  select(selected);
  watchRecords(
    node,
    () => decodeNum(PlayerInfo.userData.pet.exp),
    (food) => {
      parts.satiety.text = `饱食度：${food}`;
    },
  );
  onHold(parts.feedBtn, () => {
    const { item, gain } = FOODS[selected];
    // `feed` has already spent the item when it returns true. Without one it changes nothing, and
    // the hold ends at the shop.
    if (!feed(item, gain)) {
      tip(item === ITEM.goldenPill ? '金丹数量不够' : '面包数量不够');
      Main.open('buyItem', item);
      return false;
    }
    // The food already counts here, so the animator may skip a flight without losing satiety. The
    // count below is read after spending: feeding the last of three breads leaves 0 and ends the
    // hold without opening the shop.
    onFed(item, rows[selected].cell);
    // Pills are expensive, so holding the button doesn't feed more than one.
    return item !== ITEM.goldenPill && countOf(selected) > 0;
  });
  return node;
}

/* 说明: help */

const HELP: Paragraphs = [
  [
    '【宠物】',
    '1、初始赠送小火鸟，小火鸟会出现在战场，协助攻击战场上出现的怪物。\n2、宠物40级后可开放切换功能，相当于再养一只宠物，两只宠物不会同时存在，但是可以任意切换。',
  ],
  [
    '【升级】',
    '1、喂食面包可提升宠物饱食度，吃满后可升级，升级将提升伤害率；\n2、宠物的当前伤害=伤害率*战场上最高伤害的炮；\n3、每日进入宠物页可免费领取两个面包，也可通过商店购买。',
  ],
  [
    '【蜕变】',
    '1、达到20级后可进行蜕变，每次蜕变可更换造型并拥有个性技能；\n2、初始有10%概率获得高级技能，每激活一个图鉴，概率提高3%。',
  ],
  [
    '【装备】',
    '1、达到30级后可通过佩戴装备来提升属性；\n2、部分装备附带套装技能，同时佩戴三件同名装备可获得相应技能；\n3、可通过游历获得宠物装备，多余的装备可回收兑换金币。',
  ],
  [
    '【洗髓】',
    '1、达到40级后可进行洗髓，每次洗髓消耗一枚洗髓丹，60%概率洗髓成功并增加1～3%伤害率，40%概率洗髓失败并损失1%伤害率。洗髓增幅达到2000%后成功率将大幅下降。',
  ],
];

export function petHelp(): GameWindow | undefined {
  return new TextPopup('宠物说明', HELP);
}
