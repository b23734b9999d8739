import { decodeNum } from '../../core/encoding.ts';
import { tip } from '../../core/tip.ts';
import { zhanlingQuest } from '../../data/battlePass.ts';
import { GameAudio } from '../../singletons.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { isFull, season } from './levels.ts';
import { LIST_TOP } from './passLayout.ts';
import { QUEST_ROW, questRow, questsPage } from './passPages.ts';
import { claimQuest, dayLimit, leftToday, PASS_QUESTS, type PassQuest, questState } from './quests.ts';

function take(quest: PassQuest): void {
  const result = claimQuest(quest);
  if ('refusal' in result) tip(result.refusal);
  else if (result.levels > 0) {
    GameAudio?.playEff('researchLvUp');
    tip(isFull() ? '战令等级已达到满级' : `战令等级提升${result.levels}级`);
  }
}

function rowOf(quest: PassQuest) {
  const { name, need, picture } = zhanlingQuest[quest];
  const { node, parts } = questRow(picture);
  parts.title.text = `${name}${need}${quest === 'online' ? '分钟' : '次'}`;
  parts.claim.tapped = () => take(quest);
  const show = () => {
    const { progress, exp } = questState(quest);
    const over = isFull() ? '已满级' : leftToday() === 0 && '今日经验已达上限';
    parts.progress.share = progress / need;
    parts.progress.text = `${progress}/${need}`;
    parts.gain.text = over || `可领取经验：${exp}`;
    parts.claim.enabled = !over && exp > 0;
  };
  return { node, show };
}

/** Creates the quests tab, 任务. Quests can be repeated until the daily limit of experience is reached. */
export function questsTab() {
  const { node, parts } = questsPage();
  const rows = PASS_QUESTS.map(rowOf);
  for (const [at, row] of rows.entries()) {
    parts.listNode.add(row.node).y = -LIST_TOP - QUEST_ROW.height / 2 - at * (QUEST_ROW.height + QUEST_ROW.gap);
  }
  watchRecords(
    node,
    () => [isFull(), season().todyExp, dayLimit(), ...PASS_QUESTS.map((quest) => questState(quest).progress)].join(),
    () => {
      parts.capLb.text = `每日上限${decodeNum(season().todyExp)}/${dayLimit()}`;
      for (const { show } of rows) show();
    },
  );
  return node;
}
