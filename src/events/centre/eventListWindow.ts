import { now } from '../../core/now.ts';
import { tween } from '../../engine/tween.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { onTap } from '../../ui/tap.ts';
import { bindRedDot, watchRecords } from '../../ui/watchRecords.ts';
import { type Entry, entries } from '../entries.ts';
import { buildOrClose } from '../shared/buildOrClose.ts';
import { EventIcon } from './eventIcon.ts';
import { arrangeEventList, eventListLayout } from './eventListLayout.ts';

/** Delay from one icon to the next when they appear, in seconds. */
const ICON_DELAY = 0.03;
/** Interval at which the first icon with a reward to claim hops, in seconds. */
const HOP_INTERVAL = 3;

function createIcon({ id, title, end, hasRedDot, nearness, open }: Entry): EventIcon {
  const secondsLeft = end === undefined ? undefined : () => (end - now()) / 1000;
  const icon = new EventIcon(id, title, secondsLeft);
  icon.tapped = open;
  bindRedDot(icon, hasRedDot);
  if (nearness) {
    // The red dot is enough while there is a reward to claim.
    const progress = () => (hasRedDot() ? 0 : nearness());
    watchRecords(icon, progress, (share) => {
      icon.progress = share;
    });
  }
  return icon;
}

/** Returns a text that changes whenever other events are running. */
const entriesKey = (): string =>
  entries()
    .map(({ id, end }) => `${id} ${end}`)
    .join();

/** Creates the event centre: a window with one icon for each running event. */
export function activity(): GameWindow {
  const { node, parts } = eventListLayout();
  let icons: EventIcon[] = [];
  watchRecords(
    node,
    () => buildOrClose(node, entriesKey),
    () => {
      icons = entries().map(createIcon);
      arrangeEventList(parts, icons);
      for (const [index, icon] of icons.entries()) icon.popIn(ICON_DELAY * index);
    },
  );
  tween(node)
    .wait(HOP_INTERVAL)
    .call(() => icons.find(({ redDot }) => redDot)?.hop())
    .repeat()
    .start();
  parts.listBg.touch = {};
  parts.listBg.touchPad = 30;
  onTap(node.find('dim')!, () => node.close(), { pressed() {} });
  return node;
}
