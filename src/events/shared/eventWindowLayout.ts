import { custom, group, label, sprite } from '../../engine/tree.ts';
import { Counter } from '../../ui/counter.ts';
import { CLOSE_POSITION, fitToScreen, type ScreenArea } from '../../ui/fullScreenWindow.ts';
import { Purse } from '../../ui/purse.ts';
import { Ribbon } from '../../ui/ribbon.ts';
import { COLOUR, onColour } from '../../ui/style.ts';
import { EventTab } from './eventTab.ts';

/** Distances from the upper edge of the screen. */
const TOP_DISTANCE = { counters: 42, ribbon: 112, tabs: 221, panel: 281, page: 300 };
const BOTTOM_MARGIN = 30;
const TAB = { width: 168, step: 176 };

export interface PageTab {
  picture: string;
  title: string;
}

const createTabs = (pages: readonly PageTab[]) =>
  pages.map(({ picture, title }, index) => {
    const tab = new EventTab(picture, title, TAB.width);
    tab.x = (index - (pages.length - 1) / 2) * TAB.step;
    return tab;
  });

/**
 * Layout of an event window: counters of the player's currencies and items, the title, and tabs above the page. The
 * origin of a page is the middle of its upper edge.
 */
export const eventWindowLayout = (
  title: string,
  pages: readonly PageTab[],
  counted: readonly [icon: string, width: number][],
) => {
  const tabs = createTabs(pages);
  let x = -366;
  const counters = counted.map(([icon, width]) => {
    const counter = icon === 'icon/diamond' ? new Purse('diamond') : new Counter(icon, COLOUR.gold, width);
    counter.x = x + width / 2;
    x += width + 10;
    return counter;
  });
  const layout = group(
    'eventWindow',
    {},
    sprite('sky', 'hall/sky'),
    sprite('rays', 'page/rays', { opacity: 130 }),
    group('tabsNode', {}),
    sprite('panel', 'ui/panel-dark', { anchorY: 1, width: 730 }),
    group(
      'topNode',
      {},
      group('counters', { y: -TOP_DISTANCE.counters }),
      custom('title', new Ribbon(title), { y: -TOP_DISTANCE.ribbon }),
      sprite('closeBtn', 'ui/close', CLOSE_POSITION),
    ),
    group('pageNode', {}),
  );
  for (const tab of tabs) layout.parts.tabsNode.add(tab);
  for (const counter of counters) layout.parts.counters.add(counter);
  return { ...layout, tabs, counters };
};

type EventWindowParts = ReturnType<typeof eventWindowLayout>['parts'];

/** Places the parts and returns the height of a page. Without tabs, the page begins higher up. */
export function arrangeEventWindow(parts: EventWindowParts, space: ScreenArea, hasTabs = true): number {
  fitToScreen(parts, space);
  const { rays, tabsNode, panel, topNode, pageNode } = parts;
  const bottom = -space.height / 2;
  rays.y = topNode.y - TOP_DISTANCE.ribbon;
  tabsNode.y = topNode.y - TOP_DISTANCE.tabs;
  const lift = hasTabs ? 0 : TOP_DISTANCE.panel - TOP_DISTANCE.ribbon - 66;
  panel.y = topNode.y - TOP_DISTANCE.panel + lift;
  panel.height = panel.y - bottom - 12;
  pageNode.y = topNode.y - TOP_DISTANCE.page + lift;
  return pageNode.y - bottom - BOTTOM_MARGIN - space.bottom;
}

/** Heading of a page, with the end time of the event below it. */
export const pageHeading = (heading: string, y = 0) =>
  group(
    '',
    { y: y - 24 },
    label('heading', heading, onColour(32, COLOUR.gold), {}, { fitWidth: 680 }),
    label('timeLb', '', onColour(23, COLOUR.positiveOnDark), { y: -36 }),
  );
