import { custom, group, label, sprite } from '../engine/tree.ts';
import { Button } from '../ui/button.ts';
import { COLOUR, onColour } from '../ui/style.ts';
import { PAGE_WIDTH } from './offerGrid.ts';
import { VipBadge } from './vipBadge.ts';

export const STRIP_HEIGHT = 88;

/** Layout of the VIP strip: the player's level, what is missing for the next one, and a button to the privileges. */
export const vipStripLayout = () =>
  group(
    'vipNode',
    {},
    sprite('', 'vip/plate', { width: PAGE_WIDTH, height: STRIP_HEIGHT + 6 }),
    custom('vipBadge', new VipBadge(104), { x: -292, y: 8 }),
    label('vipLevel', 'VIP0', onColour(36, COLOUR.gold), { x: -226, y: 4 }, { align: 'left' }),
    label('vipNeed', '', onColour(27), { x: -104, y: 3 }, { align: 'left', fitWidth: 270 }),
    custom('vipBtn', new Button('特权', { colour: 'yellow', width: 150, height: 68, icon: 'icon/gift' }), {
      x: 262,
      y: 3,
    }),
  );
