import { decodeNum } from '../../core/encoding.ts';
import { tip } from '../../core/tip.ts';
import { zhanlingQuest } from '../../data/battlePass.ts';
import { GameAudio } from '../../singletons.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { isMaxLevel, season } from './levels.ts';
import { LIST_TOP } from './passLayout.ts';
import { QUEST_ROW, questRow, questsPage } from './passPageLayouts.ts';
import { claimQuest, dailyExpLimit, expLeftToday, PASS_QUESTS, type PassQuest, questState } from './quests.ts';

function claim(quest: PassQuest): void {
  const result = claimQuest(quest);
  if ('refusal' in result) tip(result.refusal);
  else if (result.levels > 0) {
    GameAudio?.playEff('researchLvUp');
    tip(isMaxLevel() ? '战令等级已达到满级' : `战令等级提升${result.levels}级`);
  }
}

function rowOf(quest: PassQuest) {
  const { name, need, picture } = zhanlingQuest[quest];
  const { node, parts } = questRow(picture);
  parts.title.text = `${name}${need}${quest === 'online' ? '分钟' : '次'}`;
  parts.claim.tapped = () => claim(quest);
  const show = () => {
    const { progress, exp } = questState(quest);
    const limitText = isMaxLevel() ? '已满级' : expLeftToday() === 0 && '今日经验已达上限';
    parts.progress.share = progress / need;
    parts.progress.text = `${progress}/${need}`;
    parts.gain.text = limitText || `可领取经验：${exp}`;
    parts.claim.enabled = !limitText && exp > 0;
  };
  return { node, show };
}

/** Creates the quests tab, 任务. Quests can be repeated until the daily limit of experience is reached. */
export function questsTab() {
  const { node, parts } = questsPage();
  const rows = PASS_QUESTS.map(rowOf);
  for (const [index, row] of rows.entries()) {
    parts.listNode.add(row.node).y = -LIST_TOP - QUEST_ROW.height / 2 - index * (QUEST_ROW.height + QUEST_ROW.gap);
  }
  watchRecords(
    node,
    () =>
      [
        isMaxLevel(),
        season().todyExp,
        dailyExpLimit(),
        ...PASS_QUESTS.map((quest) => questState(quest).progress),
      ].join(),
    () => {
      parts.capLb.text = `每日上限${decodeNum(season().todyExp)}/${dailyExpLimit()}`;
      for (const { show } of rows) show();
    },
  );
  return node;
}
