import { PlayerInfo } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { rewardRowOf } from '../../ui/rewardListRow.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { eventTable, unescapeLines } from '../schedule.ts';
import { noticeLayout } from './noticeLayout.ts';
import { noticeRewards, noticeTitle } from './noticeRules.ts';

/** Creates the announcement window: news about the game, sometimes with a gift for reading it. */
export function noticeNode(): GameWindow {
  const { lb1 = '', main_text = '' } = eventTable().notice ?? {};
  const gift = noticeRewards.size > 0 ? rewardRowOf(noticeRewards, 0) : undefined;
  const { node, parts } = noticeLayout(noticeTitle(), unescapeLines(main_text), gift?.gifts ?? []);
  const { timeTitleLb, noticeGiftBtn } = parts;
  timeTitleLb.text = lb1;
  timeTitleLb.active = lb1 !== '';
  if (!gift) {
    noticeGiftBtn.text = '关闭';
    noticeGiftBtn.tapped = () => node.close();
    return node;
  }
  noticeGiftBtn.tapped = () => gift.tapped?.(noticeGiftBtn);
  watchRecords(
    node,
    () => PlayerInfo.userData.notice.geted,
    (taken) => {
      noticeGiftBtn.text = taken ? '已领取' : '领取礼包';
      noticeGiftBtn.enabled = !taken;
    },
  );
  return node;
}
