import type { WindowKind } from '../../contracts/windows.ts';
import { decodeNum } from '../../core/encoding.ts';
import { percent } from '../../core/percent.ts';
import { fingerprint, hasClaimable } from '../../core/rewardList.ts';
import { tip } from '../../core/tip.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import { rewardRowOf } from '../../ui/rewardListRow.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { questLayout } from './questLayout.ts';
import { QUESTS, quests, takeAll } from './questRules.ts';

/** Popup with the daily quests. Each has a reward, and together they permanently increase the damage. */
export const questNode: WindowKind = {
  bundles: ['shared'],
  button: 'questBtn',
  hasRedDot: () => hasClaimable(quests),
  make() {
    const { node, parts } = questLayout();
    parts.getAllBtn.tapped = () => Main.showGetMoney(takeAll());
    watchRecords(
      node,
      () => fingerprint(quests),
      () => {
        const { toadyQuestTimes, questBuff } = PlayerInfo.userData;
        parts.list.items = QUESTS.map((_, at) => rewardRowOf(quests, at));
        parts.getAllBtn.enabled = hasClaimable(quests);
        parts.tiers.show(toadyQuestTimes);
        parts.totalPer.text = percent(decodeNum(questBuff));
      },
    );
    node.newDay = () => tip('新的一天，任务已刷新！');
    return node;
  },
};
