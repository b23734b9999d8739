import { ScrollList } from '../../engine/scroll.ts';
import { custom, label } from '../../engine/tree.ts';
import { Button, MAIN } from '../../ui/button.ts';
import { onPanel, Popup } from '../../ui/popup.ts';
import { REWARD_ROW, RewardRow, type RewardRowContent } from '../../ui/rewardRow.ts';
import { COLOUR, onPaper } from '../../ui/style.ts';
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
    label('totalPer', '0%', { ...onPaper(44, COLOUR.emphasis) }, { x: 286, y: 410 }, { align: 'right' }),
    custom('tiers', new TierTrack(), { x: -14, y: 330 }),
    custom('list', list, { y: -74 }),
    label('', '每个任务每日只能做一次', onPaper(24, COLOUR.secondary), { y: -422 }),
    custom('getAllBtn', new Button('领取全部', MAIN), { y: -500 }),
  );
};
