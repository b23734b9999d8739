/*
 * Connects the four upgrade pages to the player's records and to the upgrade rules. Each tab
 * function builds its page, registers watchers that refresh texts, colours and cells, and returns
 * the node. Taps call the rules or open another window; the rules spend and save, and the watchers
 * then show the new state, so a tap handler only adds sounds, tips and animations. The attributes
 * tab also polls in every tick, as a journey changes values without saving them.
 */
import { itemCount } from '../core/bag.ts';
import { checkConnect } from '../core/connection.ts';
import { decodeNum } from '../core/encoding.ts';
import { tip } from '../core/tip.ts';
import { ITEM } from '../data/itemIds.ts';
import { petKinds } from '../data/pets.ts';
import { after } from '../engine/clock.ts';
import { eachTick } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { Particles } from '../engine/particles.ts';
import { stopTweens, tween } from '../engine/tween.ts';
import { GameAudio, Global, Main, PlayerInfo } from '../singletons.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { gearLook, SLOTS } from './gearRules.ts';
import type { PetAnimator } from './petAnimator.ts';
import { petLevel } from './petRules.ts';
import { attributesPage, gearPage, transformPage, washPage } from './petTabLayouts.ts';
import { levelCost, levelUp, MAX_LEVEL, transformPet, wash } from './petUpgrades.ts';
import { isTravelling, TRAVEL_LEVEL, travelEnd, travelText } from './travelRules.ts';

/** Messages about features that a level unlocks. */
const UNLOCK_MESSAGES: Readonly<Record<number, string>> = {
  30: '游历系统已开放！',
  40: '洗髓功能已开放！',
  60: '上古奇遇已开放！',
};

const STARS = {
  pictures: ['fx/star', 'fx/spark'],
  count: 16,
  speed: [260, 560],
  life: [0.4, 0.8],
  spread: [20, 160],
  gravity: 700,
  scale: [0.9, 0.3],
  spin: 240,
} as const;

/**
 * Calls `show` whenever the value changes. Unlike `watchRecords`, it reads the value in every tick, because journeys
 * change the pet without saving it.
 */
function watchEveryTick(node: Node, read: () => string | number, show: () => void): void {
  // Undefined is never a value of `read`, so the first tick always calls `show` and fills the
  // texts.
  let shown: string | number | undefined;
  eachTick(node, () => {
    const value = read();
    if (value === shown) return;
    shown = value;
    show();
  });
}

/** Creates the attributes tab, 属性: feeding, journeys and levels. */
export function attributesTab(pet: PetAnimator): Node {
  const { node, parts } = attributesPage();
  const { satiety, feed, travelTime, travelTimeHint, travel, cost, lvUp } = parts;
  const stars = node.add(new Particles());

  function showFood(): void {
    const food = decodeNum(PlayerInfo.userData.pet.exp);
    const level = petLevel();
    const isMaxLevel = level >= MAX_LEVEL;
    satiety.text = `饱食度：${food}`;
    cost.prefix = isMaxLevel ? '已满级' : '需要饱食度：';
    cost.icon = isMaxLevel ? '' : 'item/1011';
    // The cost is 200 up to level 40 and then rises by 100 per level: level 45 costs 200 + 100 * 5
    // = 700.
    cost.text = isMaxLevel ? '' : levelCost(level);
    cost.unaffordable = food < levelCost(level);
  }
  function showTravel(): void {
    if (isTravelling()) {
      travelTime.text = `游历中 ${travelText()}`;
      // A reason for the end of the journey takes the place of the hint about its cost.
      travelTimeHint.text = travelEnd() ?? `每分钟消耗${Global.youliCost}点饱食度`;
      travel.text = '召回';
      travel.colour = 'blue';
    } else {
      const unlocked = petLevel() >= TRAVEL_LEVEL;
      travelTime.text = '游历';
      travelTimeHint.text = unlocked ? '有几率带回宠物装备' : `${TRAVEL_LEVEL}级开放`;
      travel.text = '游历';
      travel.colour = unlocked ? 'blue' : 'grey';
    }
  }
  // Compares the stored form of the satiety; `showFood` decodes it only after a change.
  watchEveryTick(node, () => PlayerInfo.userData.pet.exp, showFood);
  // One key for all states of a journey: the text of its end, its time as a whole number, or -1 at
  // home. Times of 12.3 and 12.9 both give 12, so the texts aren't set again until 13.
  watchEveryTick(
    node,
    () => travelEnd() ?? (isTravelling() ? Math.floor(PlayerInfo.userData.pet.youliTime ?? 0) : -1),
    showTravel,
  );
  // The level decides the cost and whether journeys are unlocked, but neither key above contains
  // it.
  watchRecords(node, petLevel, () => {
    showFood();
    showTravel();
  });

  feed.tapped = () => Main.open('petFood', (item, from) => pet.eat(item, from));
  travel.tapped = () => Main.open('petTravel');
  lvUp.tapped = () => {
    // `levelUp` has already told the player the reason when it returns false.
    if (!levelUp()) return;
    GameAudio?.playEff('researchLvUp');
    pet.jump();
    stars.burst(lvUp.x, lvUp.y + 40, STARS);
    tip('升级成功');
    // Reads the level after the increase, so going from 29 to 30 finds the message for 30. It is
    // delayed to follow the tip about the success.
    const message = UNLOCK_MESSAGES[petLevel()];
    if (message) after(1, () => tip(message, { timeScale: 2 }));
  };
  return node;
}

/** Ticks for which each possible kind is shown as a silhouette. */
const SILHOUETTE_TIME = 50;

/** Creates the transformation tab, 蜕变. */
export function transformationTab(pet: PetAnimator, window: GameWindow): Node {
  const { node, parts } = transformPage();
  const { now, next, count, transform: button } = parts;
  watchRecords(
    node,
    () => PlayerInfo.userData.pet.id,
    (kind) => {
      now.kind = kind;
    },
  );
  next.hidden = true;
  let ticks = 0;
  // The kind changes only at multiples of 50 ticks, where the division gives a whole number. With
  // five kinds, ticks 0, 50, 100 and 150 show kinds 1 to 4, and tick 200 starts again at 1.
  eachTick(next, () => {
    // The first kind is never drawn.
    if (ticks % SILHOUETTE_TIME === 0) next.kind = 1 + ((ticks / SILHOUETTE_TIME) % (petKinds.length - 1));
    ticks++;
  });
  watchRecords(
    node,
    () => itemCount(ITEM.goldenPill),
    (pills) => {
      count.text = `剩余${pills}个`;
      button.text = pills > 0 ? '蜕变' : '去购买';
      button.colour = pills > 0 ? 'green' : 'blue';
    },
  );
  button.tapped = () => {
    if (itemCount(ITEM.goldenPill) < 1) return Main.open('buyItem', ITEM.goldenPill);
    if (checkConnect()) return;
    // Stays set until the last callback of the animation, because the pill isn't spent at the tap
    // but in the middle of it.
    window.busy = true;
    // Runs while the pet is scaled to zero, so the swap itself can't be seen. Only a kind that is
    // new in the album gives true and shows the tip; a known kind gives false, a missing pill
    // undefined.
    const change = () => transformPet() && tip('恭喜你，点亮了宠物图鉴', { timeScale: 1.5 });
    pet.transform(change, () => {
      window.busy = false;
    });
  };
  return node;
}

/** Creates the equipment tab, 装备. */
export function gearTab(): Node {
  const { node, parts } = gearPage();
  // Same order as `SLOTS`, which supplies the slot for each index.
  const cells = [parts.collar, parts.helmet, parts.bracelet];
  cells.forEach((cell, index) => {
    const slot = SLOTS[index];
    // The piece worn when the tab is created. It appears without the pop-in, which is kept for a
    // piece put on later.
    const initialPiece = PlayerInfo.userData.pet.equip[slot];
    watchRecords(
      cell,
      () => PlayerInfo.userData.pet.equip[slot],
      (piece) => {
        cell.show(piece && gearLook(piece));
        if (piece && piece !== initialPiece) cell.popIn();
      },
    );
    // The set skill is shared by all slots, so the three cells light up and go dark together.
    watchRecords(
      cell,
      () => Global.tzSkill > 0,
      (isComplete) => {
        cell.lit = isComplete;
      },
    );
    cell.tapped = () => Main.open('petGear', slot);
  });
  parts.sets.tapped = () => Main.open('petSets');
  return node;
}

/** Colours of the message about the change. */
const GOOD = 0x3ddc4a;
const BAD = 0xff5a4a;

function washResultText(times: number, change: number): string {
  if (times > 1) return `洗髓${times}次，基础伤害率${change < 0 ? '降低' : '提高'}了${Math.abs(change)}%`;
  // A single pill can only lose 1, so the text of the failure has a fixed number.
  return change < 0 ? '洗髓失败，基础伤害率降低1%' : `洗髓成功，基础伤害率提升${change}%`;
}

/** Creates the washing tab, 洗髓. With ten pills or more, the button uses ten at once. */
export function washingTab(): Node {
  const { node, parts } = washPage();
  const { count, wash: button, gain, loss } = parts;
  // Read again at each use: 25 pills give two batches of ten and then five single washes.
  const batchSize = () => (itemCount(ITEM.washPill) >= 10 ? 10 : 1);
  const washText = () => (batchSize() > 1 ? `洗髓x${batchSize()}次` : '洗髓');
  watchRecords(
    node,
    () => itemCount(ITEM.washPill),
    (pills) => {
      count.text = `剩余${pills}个`;
      button.text = pills > 0 ? washText() : '去购买';
      button.colour = pills > 0 ? 'green' : 'blue';
    },
  );
  button.tapped = () => {
    if (itemCount(ITEM.washPill) < 1) return Main.open('buyItem', ITEM.washPill);
    if (checkConnect()) return;
    // Keeps the size from before the pills are spent. With 12 pills it is 10, but after `wash`
    // only 2 are left and `batchSize` would return 1, which would select the wrong message.
    const times = batchSize();
    const change = wash(times);
    // Compares with undefined because 0 is a valid result: in a batch, five losses of 1 and five
    // gains of 1 cancel out.
    if (change === undefined) return;
    GameAudio?.playEff(change < 0 ? 'refused' : 'shengxing');
    const result = change < 0 ? loss : gain;
    // Quick taps can hit the same capsule again while it still moves; two tweens would then both
    // set its scale.
    stopTweens(result);
    tween(result).to(0.1, { scale: 1.2 }, 'quadOut').to(0.25, { scale: 1 }, 'quadIn').start();
    Main.showFlowTip(washResultText(times, change), change < 0 ? BAD : GOOD);
  };
  return node;
}
