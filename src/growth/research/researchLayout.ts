import { custom, group, label, sprite } from '../../engine/tree.ts';
import { currencyCounters } from '../../ui/fullScreenWindow.ts';
import { Ribbon } from '../../ui/ribbon.ts';
import { onColour } from '../../ui/style.ts';
import { panelTabs } from '../../ui/tabs.ts';
import { MedalButton } from './medalButton.ts';

const RESEARCH_TABS = ['光明炮', '暗影炮', '星级炮', '科技'];

/** The research page: currency counters, title and tabs, and a list that reaches down to the navigation bar. */
export const researchLayout = () =>
  group(
    'research',
    {},
    // Origin: centre of the screen's upper edge, below the safe-area inset.
    group(
      'topNode',
      {},
      ...currencyCounters('gold', 'diamond'),
      custom('', new Ribbon('研究'), { y: -122 }),
      custom('tabs', panelTabs(RESEARCH_TABS), { y: -208 }),
      sprite('panel', 'ui/panel-dark', { y: -238, anchorY: 1, width: 730, height: 1200 }),
      group(
        'medalNode',
        { y: -310 },
        custom('medal1', new MedalButton(), { x: -223 }),
        custom('medal2', new MedalButton(), { x: 41 }),
        group(
          'fast',
          { x: 264, width: 172, height: 112 },
          sprite('', 'ui/button-yellow', { width: 172, height: 116 }),
          label('', '快速升级', onColour(31), { y: 18 }),
          label('fastLevel', '', onColour(22), { y: -18 }),
        ),
      ),
      /** Holds the list of the selected tab. */
      group('listNode', {}),
    ),
    group('popupNode', {}),
  );

export type ResearchParts = ReturnType<typeof researchLayout>['parts'];

/** Distance of the list from the upper edge, with and without medals above it. */
export const LIST_TOP = { medals: 378, plain: 258 };
/** Height of the navigation bar, including a margin. */
export const NAVIGATION_HEIGHT = 112;
