/*
 * Fills the relic screen and handles its three actions: selecting a relic, upgrading it and
 * resetting them all. One variable, the selected relic, decides what the large picture, the texts,
 * the price and the upgrade button refer to. Levels and crystals are read from the save on each
 * drawing, so an action changes the save through the relic rules and a watcher then redraws the
 * parts. Selecting changes nothing in the save and therefore has to redraw by itself.
 */
import { itemCount } from '../core/bag.ts';
import { isOpen } from '../core/features.ts';
import { getShenqiAttr } from '../core/growth.ts';
import { pageTip, tip } from '../core/tip.ts';
import { ITEM } from '../data/itemIds.ts';
import { relics } from '../data/relics.ts';
import { stopTweens, tween } from '../engine/tween.ts';
import { GameAudio, Main } from '../singletons.ts';
import { FullScreenWindow } from '../ui/fullScreenWindow.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import { onHold } from '../ui/hold.ts';
import { MergeLights } from '../ui/mergeLights.ts';
import { onTap } from '../ui/tap.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { MAX_RELIC_LEVEL, relicLevel } from './petRules.ts';
import {
  isUnlocked,
  lastUnlocked,
  needsCrystals,
  RELICS,
  RESET_PRICE,
  relicPrice,
  relicRefusal,
  resetRefusal,
  resetRelics,
  UNLOCK_LEVEL,
  upgradeRelic,
} from './relicRules.ts';
import { arrangeRelics, RELIC_SCALE, relicsLayout } from './relicsLayout.ts';

type RelicsParts = ReturnType<typeof relicsLayout>['parts'];

/**
 * The order must match RELICS, because the index links the two lists: cell 0 belongs to relic 1,
 * cell 4 to relic 5.
 */
const cellsOf = ({ relic1, relic2, relic3, relic4, relic5 }: RelicsParts) => [relic1, relic2, relic3, relic4, relic5];

/** Returns the name and the description of a relic. */
function textsOf(relic: number): { title: string; about: string } {
  const { name, desc } = relics[relic - 1];
  // Relic 1 is unlocked from the start, so the index relic - 2 can't become negative here. For a
  // locked relic 3 it is 1, which names relic 2 as the one to raise.
  if (!isUnlocked(relic))
    return { title: `${name}  未解锁`, about: `需要${relics[relic - 2].name}达到${UNLOCK_LEVEL}级` };
  const level = relicLevel(relic);
  // Puts the value for the current level in place of the first AA and moves the part about the
  // gain per level to a new line. A description without these texts stays as it is.
  const about = desc.replace('AA', String(getShenqiAttr(relic, level))).replace('，每级', '，\n每级');
  return { title: `${name}  ${level}级`, about };
}

/** Shows the levels of all relics, and the texts and the price of the selected one. */
function showRelics(parts: RelicsParts, selected: number): void {
  const cells = cellsOf(parts);
  RELICS.forEach((relic, index) => {
    cells[index].level = relicLevel(relic);
    cells[index].locked = !isUnlocked(relic);
    cells[index].chosen = relic === selected;
  });
  const { title, about } = textsOf(selected);
  parts.title.text = title;
  parts.title.colour = relics[selected - 1].colour;
  parts.about.text = about;
  parts.relic.picture = `relic/${selected}`;
  parts.relic.look = isUnlocked(selected) ? 'normal' : 'dark';
  const crystals = itemCount(ITEM.relicCrystal);
  parts.crystals.text = String(crystals);
  // At the highest level there is nothing left to buy, so the price row disappears. The next line
  // still fills it, which has no visible effect then.
  parts.cost.active = relicLevel(selected) < MAX_RELIC_LEVEL;
  parts.cost.show(crystals, relicPrice(selected), crystals >= relicPrice(selected));
}

/** Animates the large picture of the selected relic. */
class RelicAnimation {
  readonly #relic: RelicsParts['relic'];
  readonly #lights: MergeLights;
  #upgrading = false;

  constructor({ relic, stageNode }: RelicsParts) {
    this.#relic = relic;
    this.#lights = stageNode.add(new MergeLights());
  }

  /**
   * Lets the picture pop up from 85% of its size. Stopping the tweens can cut off an upgrade
   * animation before the call that clears the flag, so the flag is cleared here too; otherwise
   * playUpgrade would ignore later upgrades.
   */
  playSelection(): void {
    stopTweens(this.#relic);
    this.#upgrading = false;
    this.#relic.scale = 0.85 * RELIC_SCALE;
    tween(this.#relic).to(0.2, { scale: RELIC_SCALE }, 'backOut').start();
  }

  /** Plays the upgrade animation. Calls during the animation are ignored, because a held button is faster. */
  playUpgrade(): void {
    if (this.#upgrading) return;
    this.#upgrading = true;
    GameAudio?.playEff('researchLvUp');
    this.#lights.flash(this.#relic.x, this.#relic.y);
    // Narrows the picture to nothing and widens it again, like a turning card. The flag is
    // released after both halves, 0.3 seconds in total.
    tween(this.#relic)
      .to(0.15, { scaleX: 0 }, 'sineIn')
      .to(0.15, { scaleX: RELIC_SCALE }, 'sineOut')
      .call(() => {
        this.#upgrading = false;
      })
      .start();
  }
}

/** Upgrades a relic, or tells the player why that isn't possible. Returns whether another upgrade is possible. */
function tryUpgrade(relic: number, animation: RelicAnimation): boolean {
  const refusal = relicRefusal(relic);
  if (refusal) {
    tip(refusal);
    // A locked or fully upgraded relic gets only the message, because more crystals wouldn't help
    // there.
    if (needsCrystals(relic) && isOpen('luckyHouse')) Main.open('zhanbu', 'shenqi');
    return false;
  }
  // Must be looked up before the upgrade, as afterwards the relic would no longer count as locked.
  // If relic 1 rises from 49 to 50, this holds 2, and the check below then finds relic 2 unlocked.
  // With all relics unlocked it is undefined and the message is skipped.
  const firstLocked = RELICS.find((other) => !isUnlocked(other));
  upgradeRelic(relic);
  animation.playUpgrade();
  tip('升级成功！');
  if (firstLocked && isUnlocked(firstLocked)) tip(`${relics[firstLocked - 1].name}已解锁`, { timeScale: 4 });
  // Otherwise, holding the button would end with an error message.
  return !relicRefusal(relic);
}

/** Resets all relics after the player has confirmed it, then calls `onReset`. */
function confirmReset(onReset: () => void): void {
  const refusal = resetRefusal();
  if (refusal) {
    pageTip(refusal, { rise: 300 });
    return;
  }
  Main.open('yesOrNo', {
    title: '提示',
    text: `是否重置所有奇遇技能\n重置后返还所有上古晶石\n需消耗钻石x${RESET_PRICE.num}`,
    yes: '重置',
    onYes() {
      // The payment happens only now, so the reset can still fail although it was possible when
      // the dialog opened. An empty list means that nothing was reset.
      const refund = resetRelics();
      if (refund.length === 0) {
        tip(resetRefusal() ?? '');
        return;
      }
      GameAudio?.playEff('buy');
      Main.open('getGiftItem', refund, {});
      pageTip('重置成功！', { rise: 300 });
      onReset();
    },
  });
}

/** Opens the window with the five relics, which the player upgrades with crystals. */
export function petRelics(): GameWindow | undefined {
  const { node, parts } = relicsLayout();
  const window = new FullScreenWindow(node, (space) => arrangeRelics(parts, space));
  const animation = new RelicAnimation(parts);
  let selected = lastUnlocked();

  function select(relic: number): void {
    selected = relic;
    showRelics(parts, selected);
  }

  // Joins crystals and levels into one string, so that equal contents compare as equal; a new
  // array would differ from the last one at every reading.
  watchRecords(
    window,
    () => JSON.stringify([itemCount(ITEM.relicCrystal), RELICS.map(relicLevel)]),
    () => showRelics(parts, selected),
  );
  cellsOf(parts).forEach((cell, index) => {
    cell.tapped = () => {
      select(RELICS[index]);
      animation.playSelection();
    };
  });
  onHold(parts.lvUp, () => tryUpgrade(selected, animation));
  // The last unlocked relic is determined after the reset, when all levels are 0, so relic 1 gets
  // selected. The previous selection may be locked again by then.
  parts.reset.tapped = () => confirmReset(() => select(lastUnlocked()));
  onTap(parts.close, () => window.close());
  return window;
}
