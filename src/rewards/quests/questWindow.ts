import type { WindowKind } from '../../contracts/windows.ts';
import { decodeNum } from '../../core/encoding.ts';
import { grant } from '../../core/gains.ts';
import { percent } from '../../core/percent.ts';
import { tip } from '../../core/tip.ts';
import { questNeedNum } from '../../data/quests.ts';
import type { Node } from '../../engine/node.ts';
import { game, Main, PlayerInfo } from '../../singletons.ts';
import { follow } from '../../ui/follow.ts';
import { lookOf } from '../../ui/gainLook.ts';
import type { Task } from '../../ui/rewardRow.ts';
import { questLayout } from './questLayout.ts';
import { claim, QUESTS, type Quest, questState, rewardOf, waitingQuests } from './questRules.ts';

function take(quest: Quest, from: Node): void {
  const gains = claim([quest]);
  grant(gains);
  if (gains.length > 0) game.getGiftAct(gains, { from: from.toWorld() });
}

function taskOf(quest: Quest): Task {
  const { progress, need, waits, claimed } = questState(quest);
  // Counted in seconds, told in minutes.
  const unit = quest === 'onLine' ? 60 : 1;
  const gift = lookOf(rewardOf(quest));
  return {
    title: questNeedNum[quest].desc,
    progress: [Math.floor(progress / unit), need / unit],
    gifts: [{ ...gift, count: `x${gift.count}` }],
    state: claimed ? 'taken' : waits ? 'take' : 'ahead',
    text: claimed ? '已领取' : '领取',
    tapped: (button) => take(quest, button),
  };
}

/** The quests of the day: each pays once, and all together add to the damage for good. */
export const questNode: WindowKind = {
  bundles: ['shared'],
  door: 'questBtn',
  calls: () => waitingQuests().length > 0,
  make() {
    const { node, parts } = questLayout();
    parts.getAllBtn.tapped = () => Main.showGetMoney(claim(waitingQuests()));
    follow(
      node,
      () => QUESTS.map((quest) => PlayerInfo.questData[quest]).join(),
      () => {
        const { toadyQuestTimes, questBuff } = PlayerInfo.userData;
        parts.list.items = QUESTS.map(taskOf);
        parts.getAllBtn.enabled = waitingQuests().length > 0;
        parts.tiers.show(toadyQuestTimes);
        parts.totalPer.text = percent(decodeNum(questBuff));
      },
    );
    node.newDay = () => tip('新的一天，任务已刷新！');
    return node;
  },
};
