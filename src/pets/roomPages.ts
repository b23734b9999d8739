/*
 * Builds the four pages of the pet room: attributes, transformation, equipment and washing. Each
 * function creates its layout, attaches watchers that copy values from the save into the parts,
 * and gives the buttons their actions. The actions don't update the texts themselves: they change
 * the save or open another window, and the watchers pick up the result. The pages share no state
 * with each other except the save and, for two of them, the animated pet of the room.
 */
import { held } from '../core/bag.ts';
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
import { attributesPage, gearPage, transformPage, washPage } from './petPages.ts';
import { petLevel } from './petRules.ts';
import { levelCost, levelUp, MAX_LEVEL, transform, wash } from './petUpgrades.ts';
import type { PetAnimator } from './roomPet.ts';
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
 * Calls `show` whenever the value changes. Unlike `watchRecords`, it reads the value in every tick, because journeys change
 * the pet without saving it.
 */
function watchEveryTick(node: Node, read: () => string | number, show: () => void): void {
  // Starts as undefined, which `read` can't return, so the first tick shows the value in any case.
  let shown: string | number | undefined;
  eachTick(node, () => {
    const now = read();
    if (now === shown) return;
    shown = now;
    show();
  });
}

/** Creates the attributes tab, 属性: feeding, journeys and levels. */
export function attributesTab(_room: GameWindow, pet: PetAnimator): Node {
  const { node, parts } = attributesPage();
  const { satiety, feed, travelTime, travelTimeHint, travel, cost, lvUp } = parts;
  const stars = node.add(new Particles());

  function showFood(): void {
    const food = decodeNum(PlayerInfo.userData.pet.exp);
    const level = petLevel();
    const full = level >= MAX_LEVEL;
    satiety.text = `饱食度：${food}`;
    cost.word = full ? '已满级' : '需要饱食度：';
    cost.icon = full ? '' : 'item/1011';
    // Beyond the highest level there is no next price, so icon and number are emptied and only the
    // word for the full level remains.
    cost.text = full ? '' : levelCost(level);
    cost.short = food < levelCost(level);
  }
  function showTravel(): void {
    const away = isTravelling();
    // A pet that is already travelling keeps the button open whatever its level, so that it can be
    // called back.
    const open = away || petLevel() >= TRAVEL_LEVEL;
    const offer = open ? '有几率带回宠物装备' : `${TRAVEL_LEVEL}级开放`;
    travelTime.text = away ? `游历中 ${travelText()}` : '游历';
    // The text about an ended journey comes first. Without one, the hint gives the food used per
    // minute while the pet is away, or else the offer or the required level.
    travelTimeHint.text = travelEnd() ?? (away ? `每分钟消耗${Global.youliCost}点饱食度` : offer);
    travel.text = away ? '召回' : '游历';
    travel.colour = open ? 'blue' : 'grey';
  }
  watchEveryTick(node, () => PlayerInfo.userData.pet.exp, showFood);
  // Reduces the state of the journey to one value: the text of its end, the whole part of its time
  // while the pet is away, or -1 at home. Rounding down avoids a redraw in every tick, and -1
  // differs from the 0 of a journey that has just begun.
  watchEveryTick(
    node,
    () => travelEnd() ?? (isTravelling() ? Math.floor(PlayerInfo.userData.pet.youliTime ?? 0) : -1),
    showTravel,
  );
  // The level decides the price, the limit and whether journeys are open, but neither of the
  // watchers above reads it.
  watchRecords(node, petLevel, () => {
    showFood();
    showTravel();
  });

  feed.tapped = () => Main.open('petFood', (item, from) => pet.eat(item, from));
  travel.tapped = () => Main.open('petTravel');
  lvUp.tapped = () => {
    if (!levelUp()) return;
    GameAudio?.playEff('researchLvUp');
    pet.jump();
    stars.burst(lvUp.x, lvUp.y + 40, STARS);
    tip('升级成功');
    // Read after the upgrade, so this is the new level: going from 29 to 30 announces the
    // journeys. Levels without an entry give undefined and no message. The delay of one second
    // leaves time for the success message.
    const news = UNLOCK_MESSAGES[petLevel()];
    if (news) after(1, () => tip(news, 2));
  };
  return node;
}

/** Ticks for which each possible kind is shown as a silhouette. */
const SILHOUETTE_TIME = 50;

/** Creates the transformation tab, 蜕变. */
export function transformationTab(room: GameWindow, pet: PetAnimator): Node {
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
  // Changes the silhouette every 50 ticks and leaves out kind 0. The counter has already been
  // increased when the kind is calculated, hence ticks - 1: tick 0 gives kind 1, tick 50 gives
  // kind 2, and after the last kind the remainder leads back to 1.
  eachTick(next, () => {
    if (ticks++ % SILHOUETTE_TIME === 0) next.kind = 1 + (((ticks - 1) / SILHOUETTE_TIME) % (petKinds.length - 1));
  });
  watchRecords(
    node,
    () => held(ITEM.goldenPill),
    (pills) => {
      count.text = `剩余${pills}个`;
      button.text = pills > 0 ? '蜕变' : '去购买';
      button.colour = pills > 0 ? 'green' : 'blue';
    },
  );
  button.tapped = () => {
    // Without a pill the same button leads to the purchase, in line with the text that the watcher
    // above has given it.
    if (held(ITEM.goldenPill) < 1) return Main.open('buyItem', ITEM.goldenPill);
    if (checkConnect()) return;
    room.busy = true;
    const change = () => transform() && tip('恭喜你，点亮了宠物图鉴', 1.5);
    pet.transform(change, () => {
      room.busy = false;
    });
  };
  return node;
}

/** Creates the equipment tab, 装备. */
export function gearTab(): Node {
  const { node, parts } = gearPage();
  // Must be in the order of SLOTS, since the index assigns each cell its slot.
  const cells = [parts.collar, parts.helmet, parts.bracelet];
  cells.forEach((cell, index) => {
    const slot = SLOTS[index];
    // Remembers the piece worn when the tab is created, so that it appears without the pop that a
    // newly equipped piece gets.
    const before = PlayerInfo.userData.pet.equip[slot];
    watchRecords(
      cell,
      () => PlayerInfo.userData.pet.equip[slot],
      (piece) => {
        cell.show(piece && gearLook(piece));
        if (!piece || piece === before) return;
        stopTweens(cell);
        cell.scale = 1.3;
        tween(cell).to(0.25, { scale: 1 }, 'backOut').start();
      },
    );
    watchRecords(
      cell,
      () => Global.tzSkill > 0,
      (whole) => {
        // All three cells light up together, because the set skill belongs to the whole set and
        // not to one piece.
        cell.lit = whole;
      },
    );
    cell.tapped = () => Main.open('petGear', slot);
  });
  parts.sets.tapped = () => Main.open('petSets');
  return node;
}

const GOOD = 0x3ddc4a;
const BAD = 0xff5a4a;

/** Shows how much the damage rate has changed. */
function showWashResult(times: number, change: number): void {
  // For several washes the verb carries the sign, so the number is shown without it: 10 washes
  // with a change of -3 read as lowered by 3%. A total of 0 counts as an increase and is shown in
  // green.
  const many = times > 1;
  const text = many
    ? `洗髓${times}次，基础伤害率${change < 0 ? '降低' : '提高'}了${Math.abs(change)}%`
    : change < 0
      ? '洗髓失败，基础伤害率降低1%'
      : `洗髓成功，基础伤害率提升${change}%`;
  Main.showFlowTip(text, change < 0 ? BAD : GOOD);
}

/** Creates the washing tab, 洗髓. With ten pills or more, the button uses ten at once. */
export function washingTab(): Node {
  const { node, parts } = washPage();
  const { count, wash: button, gain, loss } = parts;
  // Reads the bag at each call. With 23 pills, two taps use ten each and the last three pills go
  // one by one.
  const times = () => (held(ITEM.washPill) >= 10 ? 10 : 1);
  watchRecords(
    node,
    () => held(ITEM.washPill),
    (pills) => {
      count.text = `剩余${pills}个`;
      button.text = pills === 0 ? '去购买' : times() > 1 ? `洗髓x${times()}次` : '洗髓';
      button.colour = pills > 0 ? 'green' : 'blue';
    },
  );
  button.tapped = () => {
    if (held(ITEM.washPill) < 1) return Main.open('buyItem', ITEM.washPill);
    if (checkConnect()) return;
    // Fixed before washing uses up the pills: with exactly ten, a later call would return 1 and
    // the message would describe a single wash.
    const tries = times();
    const change = wash(tries);
    // Undefined means that no wash took place. A change of 0 is a real result and is still shown.
    if (change === undefined) return;
    GameAudio?.playEff(change < 0 ? 'refused' : 'shengxing');
    const chip = change < 0 ? loss : gain;
    stopTweens(chip);
    tween(chip).to(0.1, { scale: 1.2 }, 'quadOut').to(0.25, { scale: 1 }, 'quadIn').start();
    showWashResult(tries, change);
  };
  return node;
}
