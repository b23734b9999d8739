/*
 * Runs the popup that raises a medal by buying, in one payment, the research levels its cannons
 * lack. `update` draws name, bonuses, cells and price from a single `medalOf` result. A tap hands
 * the purchase to `upgradeMedal`, which works out medal and price again instead of relying on what
 * is displayed.
 */
import { canPay } from '../../core/costs.ts';
import { NumMath } from '../../core/numMath.ts';
import { tip } from '../../core/tip.ts';
import { PlayerInfo } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { medalOf } from '../medals.ts';
import { medalPrice, upgradeMedal } from './cannonLevels.ts';
import { LevelUpEffects } from './levelUpEffects.ts';
import { arrangeCells, medalUpgradeLayout } from './medalUpgradeLayout.ts';

/** Opens the popup that buys a medal's next level: all research levels that its cannons lack for it. */
export function fastLvUp(type: 1 | 2): GameWindow | undefined {
  const { node, parts } = medalUpgradeLayout();
  const levelUpEffects = node.bg.add(new LevelUpEffects());

  function update(): void {
    const medal = medalOf(type);
    const { name, effect, level, share, bonus, nextBonus, neededLevel, cannons } = medal;
    parts.medal.show(type, share);
    parts.name.text = name;
    parts.level.text = `当前：等级${level}`;
    parts.nowEffect.text = effect;
    parts.nextEffect.text = effect;
    parts.nowValue.text = bonus;
    parts.nextValue.text = nextBonus;
    // Cells and cannons are paired by index, so the medal needs at least as many cannons as there
    // are cells. With 20 needed, a cannon at 17 shows "17/20级" and one at 20 is hidden.
    for (const [index, cell] of parts.cells.items.entries()) {
      cell.active = cannons[index].level < neededLevel;
      if (cell.active) cell.show(type, index + 1, `${cannons[index].level}/${neededLevel}级`);
    }
    // Must follow the loop, because only cells that are active by now get a place.
    arrangeCells(parts);
    const num = medalPrice(medal);
    const { money } = PlayerInfo.userData;
    // `canPay` only affects the display; the payment is checked again on purchase.
    parts.cost.show(NumMath.numToString(money), NumMath.numToString(num), canPay({ kind: 'gold', num }));
  }

  parts.lvUp.tapped = () => {
    if (!upgradeMedal(type)) return;
    // Prevent an accidental double tap: the next medal level costs many times as much.
    parts.lvUp.ignoreTapsFor(0.6);
    levelUpEffects.play(parts.medal, 1, true);
    parts.medal.flip();
    // Reads the medal anew, since the purchase has changed its level. At the maximum there is
    // nothing left to buy, so the popup closes.
    if (!medalOf(type).isMaxLevel) return;
    node.close();
    tip('勋章已达到满级');
  };
  watchRecords(node, () => PlayerInfo.revision, update);
  return node;
}
