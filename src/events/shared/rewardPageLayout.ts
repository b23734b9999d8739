import type { Node } from '../../engine/node.ts';
import { ScrollList } from '../../engine/scroll.ts';
import { custom, group } from '../../engine/tree.ts';
import { REWARD_ROW, RewardRow, type RewardRowContent } from '../../ui/rewardRow.ts';
import { pageHeading } from './eventWindowLayout.ts';

const HEADING_HEIGHT = 92;
const FOOTER_GAP = 12;

/** Layout of a page with a heading and a list of rewards. `footer` is an optional node below the list. */
export const rewardPageLayout = (heading: string, height: number, footer?: Node) => {
  const listHeight = height - HEADING_HEIGHT - (footer ? footer.height + FOOTER_GAP : 0);
  const list = new ScrollList({
    width: 714,
    height: listHeight,
    rowHeight: REWARD_ROW.low.height,
    gap: REWARD_ROW.gap,
    make: () => new RewardRow('low'),
    fill: (row, content: RewardRowContent) => row.show(content),
  });
  const page = group('', {}, pageHeading(heading), custom('list', list, { y: -HEADING_HEIGHT - listHeight / 2 }));
  if (footer) page.node.add(footer).y = footer.height / 2 - height;
  return page;
};
