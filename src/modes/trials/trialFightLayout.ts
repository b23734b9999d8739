import { custom, group, label, sprite } from '../../engine/tree.ts';
import { Button, MAIN } from '../../ui/button.ts';
import { CLOSE_POSITION } from '../../ui/fullScreenWindow.ts';
import { Price } from '../../ui/price.ts';
import { ProgressBar } from '../../ui/progress.ts';
import { Ribbon } from '../../ui/ribbon.ts';
import { RoundButton } from '../../ui/roundButton.ts';
import { COLOUR, onColour } from '../../ui/style.ts';

/** Title, clock and the demon king's hit points above the map. Follows the upper edge of the screen. */
export const fightHeader = (title: string) =>
  group(
    'sltTop',
    {},
    custom('titleNode', new Ribbon(title), { y: -56 }),
    custom('traits', new RoundButton('icon/search', { size: 76, colour: 'yellow' }), { x: -322, y: -54 }),
    sprite('close', 'ui/close', { x: CLOSE_POSITION.x, y: -54 }),
    sprite(
      'clock',
      'ui/counter',
      { y: -116, width: 250, height: 44 },
      label('time', '', onColour(25, COLOUR.positiveOnDark), {}, { fitWidth: 226 }),
    ),
    custom('mwBossHp2', new ProgressBar(416, 44, 'red'), { x: 132, y: -116, active: false }),
  );

/** Line above the merge grid with the number of placed cannons. */
export const cannonCountLine = () =>
  sprite(
    'lineUp',
    'ui/tip',
    { width: 640, height: 50 },
    label('text', '', onColour(25, '#FFE682'), {}, { marked: true, fitWidth: 600 }),
  );

/** Buttons below the grid: start, and during the fight speed, skip and damage numbers. Follows the lower edge. */
export const fightFooter = () =>
  group(
    'sltFoot',
    {},
    // Either the number of free tries or the price is visible.
    label('free', '', onColour(27, COLOUR.positiveOnDark), { y: 172 }),
    custom('cost', new Price('item/1034', '', { prefix: '需消耗', label: 260 }), { y: 172, active: false }),
    custom('start', new Button('开始挑战', MAIN), { y: 84 }),
    group(
      'tiaozhanBtns',
      { y: 236, active: false },
      custom('speed', new RoundButton('icon/speed', { size: 128, caption: '1倍速' }), { x: -190 }),
      custom('pass', new RoundButton('icon/skip', { size: 128, colour: 'green', caption: '跳过' })),
      custom('damage', new RoundButton('icon/damage', { size: 128, caption: '伤害数字' }), { x: 190 }),
    ),
  );
