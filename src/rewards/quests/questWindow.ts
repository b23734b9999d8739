import type { WindowKind } from '../../contracts/windows.ts';
import { decodeNum } from '../../core/encoding.ts';
import { fingerprint, waits } from '../../core/ladder.ts';
import { percent } from '../../core/percent.ts';
import { tip } from '../../core/tip.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import { follow } from '../../ui/follow.ts';
import { taskOf } from '../../ui/ladderRow.ts';
import { questLayout } from './questLayout.ts';
import { QUESTS, quests, takeAll } from './questRules.ts';

/** Popup with the daily quests. Each has a reward, and together they permanently increase the damage. */
export const questNode: WindowKind = {
  bundles: ['shared'],
  door: 'questBtn',
  calls: () => waits(quests),
  make() {
    const { node, parts } = questLayout();
    parts.getAllBtn.tapped = () => Main.showGetMoney(takeAll());
    follow(
      node,
      () => fingerprint(quests),
      () => {
        const { toadyQuestTimes, questBuff } = PlayerInfo.userData;
        parts.list.items = QUESTS.map((_, at) => taskOf(quests, at));
        parts.getAllBtn.enabled = waits(quests);
        parts.tiers.show(toadyQuestTimes);
        parts.totalPer.text = percent(decodeNum(questBuff));
      },
    );
    node.newDay = () => tip('新的一天，任务已刷新！');
    return node;
  },
};
