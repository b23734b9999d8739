import { itemCount } from '../../core/bag.ts';
import { decodeNum } from '../../core/encoding.ts';
import { tip } from '../../core/tip.ts';
import type { ItemGain } from '../../data/gains.ts';
import { ITEM } from '../../data/itemIds.ts';
import type { Node } from '../../engine/node.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { Global, Main } from '../../singletons.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import { lookOf } from '../../ui/gainLook.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { ItemCell, rarestLast } from '../../ui/itemCell.ts';
import { setUpPackButton } from '../../ui/packButton.ts';
import { RewardsWindow } from '../../ui/rewardsWindow.ts';
import { onTap } from '../../ui/tap.ts';
import { TextPopup } from '../../ui/textPopup.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { exchangeTab } from './exchangeTab.ts';
import { hasClaimableLevel, isMaxLevel, passLevel, season } from './levels.ts';
import { claimAllLevels, levelsTab } from './levelsTab.ts';
import { arrangePass, type PassParts, passLayout } from './passLayout.ts';
import { PASS_HELP } from './passTexts.ts';
import { hasClaimableQuest } from './quests.ts';
import { questsTab } from './questsTab.ts';

/** Indexes of the tabs. */
const LEVELS = 0;
const QUESTS = 1;

/** The tab that was open last. The window opens on it again. */
let lastTab = LEVELS;

/** Animates the experience bar. After a level-up it first fills up, then starts again. Returns the displayed level. */
function showExp({ exp, levelLb, seal }: PassParts, shownLevel: number): number {
  const [level, current, needed] = [passLevel(), decodeNum(season().exp), Global.zhanLingLvUpNeed];
  levelLb.text = `等级${level}`;
  exp.text = isMaxLevel() ? '已满级' : `${current}/${needed}`;
  stopTweens(exp);
  const animation = tween(exp);
  if (level > shownLevel) {
    animation.to(0.25, { share: 1 }).call(() => {
      exp.share = 0;
    });
    stopTweens(seal);
    tween(seal).to(0.12, { scale: 1 }, 'quadOut').to(0.3, { scale: 0.86 }, 'backOut').start();
  }
  animation.to(0.3, { share: isMaxLevel() ? 1 : current / needed }, 'quadOut').start();
  return level;
}

/** Opens the battle pass, with tabs for the rewards of each level, quests, and the exchange of coins. */
export function zhanling(): GameWindow | undefined {
  const { node, parts } = passLayout();
  const levels = levelsTab(() => window.close());
  const window = new FullScreenWindow(node, (space) => levels.setListHeight(arrangePass(parts, space)));
  const pages: Node[] = [parts.pageNode.add(levels.node)];

  function turnTo(tab: number): void {
    lastTab = tab;
    pages[tab] ??= parts.pageNode.add(tab === QUESTS ? questsTab() : exchangeTab(() => turnTo(QUESTS)));
    pages.forEach((page, index) => {
      page.active = index === tab;
    });
    parts.footNode.active = tab === LEVELS;
    parts.tabs.mark(tab);
  }
  turnTo(lastTab);
  parts.tabs.onChoose = turnTo;

  const { index, end } = season();
  const endDate = new Date(end);
  parts.seasonLb.text = `第${index}期`;
  parts.endLb.text = `截止日期：${endDate.getMonth() + 1}月${endDate.getDate()}日 00:00`;
  watchRecords(
    window,
    () => itemCount(ITEM.passCoin),
    (count) => {
      parts.coins.text = String(count);
    },
  );
  let shownLevel = passLevel();
  watchRecords(
    window,
    () => `${season().lv} ${season().exp}`,
    () => {
      shownLevel = showExp(parts, shownLevel);
    },
  );
  watchRecords(window, hasClaimableQuest, (hasClaimable) => parts.tabs.showRedDot(QUESTS, hasClaimable));
  watchRecords(window, hasClaimableLevel, (hasClaimable) => {
    parts.tabs.showRedDot(LEVELS, hasClaimable);
    parts.claimAll.colour = hasClaimable ? 'green' : 'grey';
  });

  setUpPackButton(parts.offerBtn, 'passPack');
  parts.claimAll.tapped = claimAllLevels;
  parts.buyLevel.tapped = () => Main.open('buyPassLevel', () => turnTo(QUESTS));
  parts.help.tapped = () => Main.open('passHelp');
  onTap(parts.close, () => window.close());
  window.newDay = () => {
    if (lastTab === QUESTS) tip('新的一天，任务已刷新！');
  };
  return window;
}

export function passHelp(): GameWindow | undefined {
  return new TextPopup('战令说明', PASS_HELP);
}

/** Shows all rewards that were claimed at once. */
export function claimedPassRewards(gains: readonly ItemGain[]): GameWindow | undefined {
  const looks = gains.map((gain) => ({ ...lookOf(gain), times: true }));
  const cells = rarestLast(looks).map((look) => new ItemCell(130, look));
  const node = new RewardsWindow('领取成功', cells, 130);
  node.onClosed(() => tip('道具已放入背包'));
  return node;
}
