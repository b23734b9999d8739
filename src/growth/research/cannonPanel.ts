/*
 * Fills the details window of one ordinary cannon and sells its levels. Holding the button buys
 * through `upgradeCannon`, which takes the gold and writes the new level; the handler itself
 * changes no text. The texts come from a separate callback that reads everything again from the
 * records, with `PlayerInfo.revision` as the value to watch.
 */
import { percent } from '../../core/percent.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { onHold } from '../../ui/hold.ts';
import { kindLook } from '../../ui/pieceView.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { isMilestone, levelOf, milestonesOf, priceOf, statsOf, upgradeCannon } from './cannonLevels.ts';
import { CANNON_SCALE, cannonPanelLayout } from './cannonPanelLayout.ts';
import { LevelUpEffects } from './levelUpEffects.ts';
import { priceText, showDamage } from './texts.ts';

/** Rounds to two decimals. */
const twoDecimals = (value: number): number => Math.round(100 * value) / 100;

/** Opens the details of an ordinary cannon. The player can also buy levels there. */
export function normalDetails(id: number): GameWindow | undefined {
  const { node, parts } = cannonPanelLayout();
  const levelUpEffects = node.bg.add(new LevelUpEffects());
  node.title = Main.getAttrById(id)!.name;
  parts.cannon.show(kindLook(id));
  onHold(parts.lvUp, () => {
    // A refusal has already been shown by `upgradeCannon`, so no message is needed here.
    if (!upgradeCannon(id)) return false;
    // The level is read after the purchase: a stored level of 49 is displayed as 50 and counts as
    // a milestone.
    levelUpEffects.play(parts.cannon, CANNON_SCALE, isMilestone(levelOf(id) + 1));
    return true;
  });
  watchRecords(
    node,
    () => PlayerInfo.revision,
    () => {
      const level = levelOf(id) + 1;
      const { last, next, damage } = milestonesOf(level);
      const stats = statsOf(id);
      parts.level.text = `等级${level}`;
      showDamage(parts.damage, parts.gain, stats, '伤害：');
      parts.milestone.text = `达到等级${next}可提升攻击力${damage}%`;
      // The bar covers only the current stretch between milestones, while the text shows the full
      // level. Level 73 gives (73 - 50) / (100 - 50) = 0.46 beside "73/100".
      parts.progress.share = (level - last) / (next - last);
      parts.progress.text = `${level}/${next}`;
      parts.critRate.text = `暴击率：${percent(stats.critRate, 2)}`;
      parts.critDamage.text = `暴击伤害：${percent(stats.critical, 2)}`;
      parts.interval.text = `攻击间隔：${twoDecimals(stats.interval / 60)}秒`;
      parts.range.text = `攻击范围：${twoDecimals(stats.range_ge)}格`;
      parts.cost.text = priceText('升级需要金币：', { kind: 'gold', num: priceOf(id) });
    },
  );
  return node;
}
