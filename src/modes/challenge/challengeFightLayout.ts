import { custom, group, label, sprite } from '../../engine/tree.ts';
import { FooterButtons } from '../../ui/fullScreenWindow.ts';
import { Price } from '../../ui/price.ts';
import { Ribbon } from '../../ui/ribbon.ts';
import { RoundButton } from '../../ui/roundButton.ts';
import { onColour } from '../../ui/style.ts';

/** Title above the map of a puzzle. Origin: centre of the page's upper edge. */
export const fightHeader = () =>
  group(
    'tiaozhanTitle',
    {},
    custom('titleNode', new Ribbon('趣味闯关'), { y: -48 }),
    custom('challengeHelp', new RoundButton('icon/help', { size: 76 }), { x: -322, y: -58 }),
    custom('monsterBtn', new RoundButton('icon/boss', { size: 76, colour: 'red', caption: '怪物详情' }), {
      x: 322,
      y: -58,
    }),
    sprite(
      '',
      'ui/counter',
      { y: -114, width: 560, height: 50 },
      label('zhanli', '', onColour(25), {}, { marked: true, fitWidth: 530 }),
    ),
  );

/** Replaces the navigation bar during a puzzle: start and leave buttons, and the price of a try. */
export const fightFooter = () =>
  group(
    'tiaozhanNode',
    {},
    group(
      'cost',
      { x: 127, y: 160 },
      custom('costLb', new Price('icon/diamond', '20', { prefix: '本次挑战', label: 300 })),
      // Shown instead of the price when the try is free.
      sprite('free', 'ui/price', { width: 300, active: false }, label('', '本次免费', onColour(26), { y: 3 })),
    ),
    custom('foot', new FooterButtons('开始挑战', '返回', 'red'), { y: 66 }),
  );
