import { held } from '../../core/bag.ts';
import { NumMath } from '../../core/numMath.ts';
import { tip } from '../../core/tip.ts';
import { eachTick } from '../../engine/component.ts';
import type { Label } from '../../engine/label.ts';
import type { Tree } from '../../engine/tree.ts';
import { tween } from '../../engine/tween.ts';
import { PlayerInfo } from '../../singletons.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import { onTap } from '../../ui/tap.ts';
import { Target } from '../../ui/target.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { build } from './build.ts';
import { closingText } from './dates.ts';
import { arrangeEventRoom, eventWindowLayout, type RoomPage } from './eventRoom.ts';

/** A page of an event window. It is created anew every time the player opens it. */
export interface EventPage extends RoomPage {
  make(height: number): Tree<{ timeLb: Label }>;
  /** Returns whether the page has a reward to claim. Its tab shows a red point for it while another page is open. */
  hasRedDot?(): boolean;
}

export interface TabbedEvent {
  title: string;
  pages: readonly EventPage[];
  /** Ids of the items that the event uses. The window shows how many the player has. */
  stocks: readonly number[];
  /** Returns undefined once the event is over. */
  period(): { end: number } | undefined;
}

const tellOver = (): void => tip('抱歉，活动已过期');

/** Creates an event window with tabs. It closes when the event ends. */
export function tabbedEventWindow({ title, pages, stocks, period }: TabbedEvent): FullScreenWindow | undefined {
  const end = period()?.end;
  if (!end) {
    tellOver();
    return undefined;
  }
  const { node, parts, tags, counters } = eventWindowLayout(title, pages, [
    ['icon/diamond', 176],
    ...stocks.map((id): [string, number] => [`item/${id}`, 150]),
  ]);
  let height = 0;
  let shown = 0;

  const showTags = () => {
    for (const [at, tag] of tags.entries()) {
      tag.chosen = at === shown;
      tag.point = at !== shown && pages[at].hasRedDot?.() === true;
    }
  };
  const turn = (at: number) =>
    build(room, () => {
      shown = at;
      showTags();
      for (const old of [...parts.pageNode.children]) old.destroy();
      const page = pages[at].make(height);
      page.parts.timeLb.text = closingText(end);
      parts.pageNode.add(page.node);
    });
  const room = new FullScreenWindow(node, (space) => {
    height = arrangeEventRoom(parts, space);
    turn(shown);
  });
  for (const [at, tag] of tags.entries()) {
    tag.tapped = () => {
      if (at === shown) return;
      turn(at);
      parts.pageNode.opacity = 0;
      tween(parts.pageNode).to(0.15, { opacity: 255 }).start();
    };
  }
  onTap(parts.closeBtn, () => room.close());

  watchRecords(room, () => PlayerInfo.revision, showTags);
  for (const [at, id] of stocks.entries()) {
    const counter = counters[at + 1];
    const target = new Target(() => counter.icon.toWorld(), counter.icon);
    let owned = Number.POSITIVE_INFINITY;
    watchRecords(
      counter,
      () => held(id),
      (count) => {
        counter.text = NumMath.numToString(count);
        if (count > owned) target.beat();
        owned = count;
      },
    );
  }
  let over = false;
  eachTick(room, () => {
    if (over || period()) return;
    over = true;
    tellOver();
    room.close();
  });
  return room;
}
