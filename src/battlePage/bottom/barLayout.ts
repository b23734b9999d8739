import type { PageIndex } from '../../contracts/shell.ts';
import { PAGE } from '../../data/pages.ts';
import { custom, group, label, sprite } from '../../engine/tree.ts';
import { RunningLight } from '../../ui/runningLight.ts';
import { onColour } from '../../ui/style.ts';
import { BuildButton } from './buildButton.ts';
import { PageButton } from './pageButton.ts';
import { Stripes } from './stripes.ts';

/** Creates a groove between two buttons. */
const groove = (x: number) =>
  sprite(
    '',
    'ui/pixel',
    { x, y: 50, width: 3, height: 72, tint: 0x1e2860 },
    sprite('', 'ui/pixel', { x: 2.5, width: 2, height: 72, tint: 0x7c8cd8 }),
  );

/** Width of the build button at the upper edge of the bar. */
const BUILD_BUTTON_WIDTH = 190;

/** Layout of the bottom bar with the buttons of the five pages. Its origin is the centre of the screen's lower edge. */
export const barLayout = () =>
  group(
    'bottomNode',
    {},
    // Fills the space below the bar on screens with a bottom inset.
    sprite('foot', 'ui/pixel', { anchorY: 1, y: -10, height: 100, tint: 0x2c3a82 }),
    sprite('bar', 'ui/pagebar', { y: 47 }, custom('stripes', new Stripes(), { y: -4 })),
    // A light that runs from both sides to the build button. It arrives when the next free cannon is built.
    custom('free', new RunningLight(0xffe682, 750, BUILD_BUTTON_WIDTH), { y: 102 }),
    group(
      'btnsNode',
      {},
      groove(-250),
      groove(250),
      custom('rank', new PageButton('icon/trophy', '排行'), { x: -313, y: 53 }),
      custom('research', new PageButton('icon/research', '研究'), { x: -180, y: 53 }),
      custom('trials', new PageButton('icon/trials', '历练'), { x: 180, y: 53 }),
      custom('store', new PageButton('icon/store', '商店'), { x: 313, y: 53 }),
    ),
    sprite(
      'battleBtn',
      'ui/round-green',
      { y: 66, width: 132, height: 132, active: false },
      sprite('', 'icon/battle', { y: 14 }),
      label('', '战斗', onColour(31), { y: -38 }),
    ),
    custom('buildBtn', new BuildButton(), { y: 116 }),
  );

export type BarParts = ReturnType<typeof barLayout>['parts'];

/** Returns the buttons with their pages. The battle page has a special button, `battleBtn`. */
export const pageButtons = ({ rank, research, trials, store }: BarParts): [PageIndex, PageButton][] => [
  [PAGE.ranking, rank],
  [PAGE.research, research],
  [PAGE.trials, trials],
  [PAGE.store, store],
];

/** Distance of the inner buttons from the centre. They leave space for the build button on the battle page. */
export const INNER_BUTTON_X = { battle: 180, elsewhere: 150 };
