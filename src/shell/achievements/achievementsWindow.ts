/*
 * Builds the window for claiming achievement levels, with one row for each key from
 * `achievementKeys`. A tap raises the level in the records but doesn't touch the texts. These are
 * set by the function that is passed to `watchRecords` along with `PlayerInfo.revision`; it fills
 * in the rows and the total together.
 */
import type { WindowKind } from '../../contracts/windows.ts';
import { isOpen } from '../../core/features.ts';
import { floorWithTolerance, percent } from '../../core/percent.ts';
import type { AchievementKey } from '../../core/records.ts';
import { GameAudio, Global, PlayerInfo } from '../../singletons.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { achievementKeys, achievementState, hasClaimableAchievement, raiseAchievement } from '../achievements.ts';
import { type AchievementRow, achievementsLayout } from './achievementsLayout.ts';

const COUNTER_TEXTS: Readonly<Record<AchievementKey, (count: number) => string>> = {
  sign: (count) => `已累计签到${count}次`,
  onLine: (count) => `已累计在线${count}小时`,
  ad: (count) => `已累计观看视频${count}次`,
  diamond: (count) => `已累计消耗钻石${count}个`,
  add: (count) => `已累计合成炮台${count}次`,
};
const HOUR = 3600;

function showAchievement(row: AchievementRow, key: AchievementKey): void {
  const { level, count, bonus, next, isClaimable } = achievementState(key);
  // Time online is counted in seconds and shown in whole hours.
  const displayed = (amount: number) => (key === 'onLine' ? Math.floor(amount / HOUR) : amount);
  // Without a `next` level the row shows the maximum: a full bar, no gain and a disabled button.
  row.desc.text = next ? `LV${level}:所有炮攻击` : '已满级';
  row.per.text = `+${percent(bonus, 0, floorWithTolerance)}`;
  row.now.text = COUNTER_TEXTS[key](displayed(count));
  row.bar.text = next ? `${displayed(count)}/${displayed(next.goal)}` : `${displayed(count)}`;
  // The bar uses whole hours, while `isClaimable` compares seconds: 7000 of 7200 seconds is shown
  // as 1/2 and fills half of it.
  row.bar.share = next ? displayed(count) / displayed(next.goal) : 1;
  row.gain = next ? `+${percent(next.gain, 0, floorWithTolerance)}` : '';
  row.button.enabled = isClaimable;
}

/** Window in which the player claims achievement levels. Each one strengthens all cannons. */
export const lianhuaNode: WindowKind = {
  bundles: ['shared'],
  button: 'lianhua',
  hasRedDot: hasClaimableAchievement,
  make() {
    const { node, parts } = achievementsLayout(Global.payGame);
    const keys = achievementKeys();
    const lights = node.bg.add(new MergeLights('raised'));
    for (const [index, key] of keys.entries()) {
      // Rows are matched to keys by position, so the layout must keep the order of
      // `achievementKeys`.
      const { button, per, y } = parts.rows[index];
      button.tapped = () => {
        raiseAchievement(key);
        GameAudio?.playEff('researchLvUp');
        // The lights belong to `node.bg`, so the row's `y` is added to that of the label.
        lights.flash(per.x - per.width / 2, y + per.y);
      };
    }
    watchRecords(
      node,
      () => PlayerInfo.revision,
      () => {
        for (const [index, key] of keys.entries()) showAchievement(parts.rows[index], key);
        // The bonuses multiply: 1.1 and 1.2 give 1.32, which is a total gain of 32 percent.
        const total = Object.values(Global.achievementConfig.buff).reduce((all, buff) => all * buff, 1);
        parts.totalPer.text = `+${percent(total - 1, 0, floorWithTolerance)}`;
      },
    );
    parts.signTip.active = !isOpen('signIn');
    return node;
  },
};
