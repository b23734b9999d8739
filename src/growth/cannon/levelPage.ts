/*
 * Builds the page where a cannon's levels are bought or reset and its crystals are equipped. The
 * tap handlers read `screen.detail` when they run, so they act on the cannon displayed at that
 * moment. They change records but don't redraw the page; that is left to the screen, which passes
 * a freshly read cannon to `update`.
 */
import { canPay } from '../../core/costs.ts';
import { NumMath } from '../../core/numMath.ts';
import { tip } from '../../core/tip.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import { onHold } from '../../ui/hold.ts';
import { onTap } from '../../ui/tap.ts';
import { isMilestone, milestonesOf } from '../research/cannonLevels.ts';
import { equipBest, equippedCrystals, kindOfSlot, unequipAll } from './equippedCrystals.ts';
import { levelLayout } from './levelLayout.ts';
import { buyLevel, goldSpentOn, maxLevelOf, priceOf, resetLevel } from './levels.ts';
import { CANNON_SCALE } from './starCannonLayout.ts';
import type { StarCannonPage, StarCannonScreen } from './starCannonScreen.ts';
import { cannonWith } from './starCannons.ts';

function confirmReset({ detail }: StarCannonScreen): void {
  const cannon = cannonWith(detail);
  if (!cannon) return;
  // At level 1 the refund would be zero, since the growth factor to the power 0, minus 1, is 0. So
  // there is nothing to confirm.
  if (cannon.strength === 1) {
    tip('该炮台未升级');
    return;
  }
  Main.open('yesOrNo', {
    title: '提示',
    text: `是否重置炮台等级\n重置后全额返还${NumMath.numToString(goldSpentOn(cannon))}金币`,
    yes: '重置',
    // The dialog keeps the record it was opened for. `resetLevel` calculates the refund again from
    // the level at that time, not from the amount in the text.
    onYes: () => resetLevel(detail),
  });
}

/** Creates the level tab, where the player buys levels with gold and equips crystals. */
export function levelPage(screen: StarCannonScreen): StarCannonPage {
  const { node, parts } = levelLayout();
  // The position in this array is the slot index passed to the crystal functions and windows, so
  // the order matters.
  const slots = [parts.crystal0, parts.crystal1, parts.crystal2, parts.crystal3];
  slots.forEach((slot, index) => {
    onTap(slot, () => {
      const { detail } = screen;
      const grade = equippedCrystals(detail)[index];
      // Compares with undefined, so that a grade of 0 would still count as an equipped crystal.
      if (grade === undefined) Main.open('crystalPicker', detail, index);
      else Main.open('crystalDetails', kindOfSlot(index), grade, detail);
    });
  });
  parts.equipAll.tapped = () => {
    if (!equipBest(screen.detail)) tip('没有更好的晶体');
  };
  parts.unequip.tapped = () => unequipAll(screen.detail);
  parts.pedestal.tapped = () => screen.openPage('pedestal');
  parts.reset.tapped = () => confirmReset(screen);
  onHold(parts.lvUp, () => {
    if (!buyLevel(screen.detail)) return false;
    // Reads the cannon again because the level has just risen: going from 9 to 10 must test 10 for
    // a milestone.
    screen.levelUpEffects.play(screen.parts.cannon, CANNON_SCALE, isMilestone(cannonWith(screen.detail)!.strength));
    return true;
  });
  return {
    node,
    update(cannon) {
      const { lv, star, strength, d } = cannon;
      const grades = equippedCrystals(d);
      slots.forEach((slot, index) => {
        const grade = grades[index];
        if (grade === undefined) slot.empty(kindOfSlot(index));
        else slot.show({ kind: kindOfSlot(index), grade });
      });
      const isMaxLevel = strength >= maxLevelOf(lv, star);
      const { last, next, damage } = milestonesOf(strength);
      parts.milestone.text = isMaxLevel
        ? `${star}星上限${strength}级，升星后可继续升级`
        : `达到等级${next}可提升攻击力${damage}%`;
      // The bar covers the stretch between two milestones: with milestones at 50 and 100, level 60
      // fills 10/50, or 0.2. At the maximum level the next milestone can't be reached, so the bar
      // is full and a cannon with two stars reads 200/200.
      parts.progress.share = isMaxLevel ? 1 : (strength - last) / (next - last);
      parts.progress.text = isMaxLevel ? `${strength}/${strength}` : `${strength}/${next}`;
      const num = priceOf(cannon);
      const { money } = PlayerInfo.userData;
      parts.cost.show(NumMath.numToString(money), NumMath.numToString(num), canPay({ kind: 'gold', num }));
    },
  };
}
