import { ScrollList } from '../../engine/scroll.ts';
import { label, own } from '../../engine/tree.ts';
import { Button, MAIN } from '../../ui/button.ts';
import { onPanel, Popup } from '../../ui/popup.ts';
import { REWARD_ROW, RewardRow, type RewardRowContent } from '../../ui/rewardRow.ts';
import { onPaper } from '../../ui/style.ts';
import { SOFT, WARM } from '../../ui/tones.ts';
import { TierTrack } from './tierTrack.ts';

/** Layout of the popup with the daily quests. */
export const questLayout = () => {
  const popup = new Popup({ width: 690, height: 1010, title: '每日任务' });
  popup.bg.y = 6;
  const list = new ScrollList({
    width: 636,
    height: 640,
    rowHeight: REWARD_ROW.popup.height,
    gap: REWARD_ROW.gap,
    make: () => new RewardRow('popup'),
    fill: (row, task: RewardRowContent) => row.show(task),
  });
  return onPanel(
    'questNode',
    popup,
    label('', '任务累积获得永久攻击加成：', onPaper(29), { x: -286, y: 408 }, { align: 'left' }),
    label('totalPer', '0%', { ...onPaper(44, WARM) }, { x: 286, y: 410 }, { align: 'right' }),
    own('tiers', new TierTrack(), { x: -14, y: 330 }),
    own('list', list, { y: -74 }),
    label('', '每个任务每日只能做一次', onPaper(24, SOFT), { y: -422 }),
    own('getAllBtn', new Button('领取全部', MAIN), { y: -500 }),
  );
};
