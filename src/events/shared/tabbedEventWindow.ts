import { itemCount } from '../../core/bag.ts';
import { NumMath } from '../../core/numMath.ts';
import { tip } from '../../core/tip.ts';
import { eachTick } from '../../engine/component.ts';
import type { Label } from '../../engine/label.ts';
import type { Tree } from '../../engine/tree.ts';
import { tween } from '../../engine/tween.ts';
import { PlayerInfo } from '../../singletons.ts';
import type { Counter } from '../../ui/counter.ts';
import { FlightTarget } from '../../ui/flightTarget.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { buildOrClose } from './buildOrClose.ts';
import { closingText } from './dates.ts';
import { arrangeEventWindow, eventWindowLayout, type PageTab } from './eventWindowLayout.ts';

/** A page of an event window. It is created again each time the player opens its tab. */
export interface EventPage extends PageTab {
  make(height: number): Tree<{ timeLb: Label }>;
  /** Returns whether the tab of the page needs a red dot. It is only shown while another page is open. */
  hasRedDot?(): boolean;
}

interface TabbedEvent {
  title: string;
  pages: readonly EventPage[];
  /** Ids of the items that the event uses. The window shows how many the player has. */
  items: readonly number[];
  /** Returns undefined once the event is over. */
  period(): { end: number } | undefined;
}

/** Shows how many pieces of an item the player has. The icon pulses when the number rises. */
function connectItemCounter(counter: Counter, id: number): void {
  const target = new FlightTarget(() => counter.icon.toWorld(), counter.icon);
  // Infinity: don't animate the counter when the window opens.
  let lastCount = Number.POSITIVE_INFINITY;
  watchRecords(
    counter,
    () => itemCount(id),
    (count) => {
      counter.text = NumMath.numToString(count);
      if (count > lastCount) target.pulse();
      lastCount = count;
    },
  );
}

const showEventOver = (): void => tip('抱歉，活动已过期');

/** Creates an event window with tabs. It closes when the event ends. */
export function tabbedEventWindow({ title, pages, items, period }: TabbedEvent): FullScreenWindow | undefined {
  const end = period()?.end;
  if (!end) {
    showEventOver();
    return undefined;
  }
  const { node, parts, tabs, counters } = eventWindowLayout(title, pages, [
    ['icon/diamond', 176],
    ...items.map((id): [string, number] => [`item/${id}`, 150]),
  ]);
  let height = 0;
  let openPage = 0;

  const showTabs = () => {
    for (const [index, tab] of tabs.entries()) {
      tab.chosen = index === openPage;
      tab.redDot = index !== openPage && pages[index].hasRedDot?.() === true;
    }
  };
  const turnTo = (index: number) =>
    buildOrClose(window, () => {
      openPage = index;
      showTabs();
      for (const old of [...parts.pageNode.children]) old.destroy();
      const page = pages[index].make(height);
      page.parts.timeLb.text = closingText(end);
      parts.pageNode.add(page.node);
    });
  const window = new FullScreenWindow(node, (space) => {
    height = arrangeEventWindow(parts, space);
    turnTo(openPage);
  });
  for (const [index, tab] of tabs.entries()) {
    tab.tapped = () => {
      if (index === openPage) return;
      turnTo(index);
      parts.pageNode.opacity = 0;
      tween(parts.pageNode).to(0.15, { opacity: 255 }).start();
    };
  }
  onTap(parts.closeBtn, () => window.close());

  watchRecords(window, () => PlayerInfo.revision, showTabs);
  const [, ...itemCounters] = counters;
  for (const [index, id] of items.entries()) connectItemCounter(itemCounters[index], id);
  let isOver = false;
  eachTick(window, () => {
    if (isOver || period()) return;
    isOver = true;
    showEventOver();
    window.close();
  });
  return window;
}
