import { checkConnect } from '../../core/connection.ts';
import { matchLevel } from '../../core/matchLevel.ts';
import { ranks } from '../../core/matchRanks.ts';
import { claimedBoxCount, hasLevelBox, hasSeasonReward, levelBoxCount } from '../../core/matchRewards.ts';
import { tip } from '../../core/tip.ts';
import { seasonRewards } from '../../data/matchRewards.ts';
import { Main } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { type GiftParts, giftLayout } from './giftLayout.ts';
import { LEVEL_ROW } from './levelRow.ts';
import { boxList, boxRefusal, lastRankText, rewardOf, seasonRefusal, takeBox, takeSeason } from './rewardRules.ts';
import { claimSeason, fetchSeason } from './seasonServer.ts';

const TABS = ['levels', 'season'] as const;

/* Levels */

function openBox(box: number): void {
  const refusal = boxRefusal(box);
  if (refusal) tip(refusal);
  if (refusal || checkConnect()) return;
  const gains = takeBox(box);
  const spare = gains[0].kind === 'diamond';
  Main.open('getGiftItem', gains, {
    title: '领取成功',
    prize: 'prize/chest',
    named: true,
    ...(spare && { note: '技能和科技已满，折算成500钻' }),
  });
}

/** Returns the scroll offset at which the next box is in third place, so that the last ones taken are visible, too. */
function initialOffset({ levels }: GiftParts): number {
  const next = claimedBoxCount();
  if (next >= levelBoxCount() - 5) return levels.maxOffset;
  return Math.max(0, next - 2) * (LEVEL_ROW.height + LEVEL_ROW.gap);
}

/* Seasons */

function showSeason({ seasons, dwGiftNowDw, dwGiftButton }: GiftParts): void {
  const last = ranks.last();
  const own = last && rewardOf(last);
  for (const [index, row] of seasons.items.entries()) row.isOwn = index === own;
  dwGiftNowDw.text = `上赛季：${last ? lastRankText(last) : '未参加'}`;
  dwGiftButton.text = !last ? '未到时间' : last.claimed ? '本赛季已领' : '领取';
  dwGiftButton.enabled = last?.claimed === false;
}

function openSeason(): void {
  const refusal = seasonRefusal();
  if (refusal) tip(refusal);
  if (refusal || checkConnect()) return;
  claimSeason(() => {
    const { tier } = seasonRewards[rewardOf(ranks.last()!)];
    const gains = takeSeason();
    // After a timeout and a second tap, both requests may be granted. Only the first one finds a reward.
    if (gains.length > 0) Main.open('getGiftItem', gains, { title: '赛季奖励', prize: `match/tier/${tier}` });
  });
}

/** Opens 对战奖励: a box of fragments for each match level, and the reward for the last season. */
export function giftWindow(tab: (typeof TABS)[number] = 'levels'): GameWindow {
  const { node, parts } = giftLayout(openBox);
  const { levels, levelPage, seasonPage, seasons, dwGiftButton } = parts;
  const tabs = node.tabs!;
  const showTab = (index: number) => {
    levelPage.active = index === 0;
    seasonPage.active = index === 1;
    levels.offset = initialOffset(parts);
  };
  for (const [index, row] of seasons.items.entries()) row.show(seasonRewards[index]);
  dwGiftButton.tapped = openSeason;
  const showLevels = () => {
    levels.items = boxList();
    tabs.showRedDot(0, hasLevelBox());
  };
  const showLast = () => {
    showSeason(parts);
    tabs.showRedDot(1, hasSeasonReward());
  };
  showLevels();
  showLast();
  watchRecords(node, () => `${claimedBoxCount()} ${matchLevel()}`, showLevels);
  watchRecords(node, () => `${JSON.stringify(ranks.last())} ${hasSeasonReward()}`, showLast);
  fetchSeason();
  tabs.onChoose = showTab;
  tabs.mark(TABS.indexOf(tab));
  showTab(TABS.indexOf(tab));
  return node;
}
