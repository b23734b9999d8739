import { now } from '../../core/now.ts';
import { tween } from '../../engine/tween.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { onTap } from '../../ui/tap.ts';
import { showRedDot, watchRecords } from '../../ui/watchRecords.ts';
import { type Entry, entries } from '../entries.ts';
import { build } from '../room/build.ts';
import { EventIcon } from './eventIcon.ts';
import { arrangeEventList, eventListLayout } from './eventListLayout.ts';

/** Delay from one icon to the next when they appear, in seconds. */
const POP = 0.03;
/** Interval at which the first icon with a reward to claim hops, in seconds. */
const HOP = 3;

function iconOf({ id, title, end, hasRedDot, near, open }: Entry): EventIcon {
  const icon = new EventIcon(id, title, end === undefined ? undefined : () => (end - now()) / 1000);
  icon.tapped = open;
  showRedDot(icon, hasRedDot);
  if (near) {
    const share = () => (hasRedDot() ? 0 : near());
    watchRecords(icon, share, (value) => {
      icon.near = value;
    });
  }
  return icon;
}

/** Creates the event centre: a window with one icon for each running event. */
export function activity(): GameWindow {
  const { node, parts } = eventListLayout();
  let icons: EventIcon[] = [];
  watchRecords(
    node,
    () =>
      build(node, () =>
        entries()
          .map(({ id, end }) => `${id} ${end}`)
          .join(),
      ),
    () => {
      icons = entries().map(iconOf);
      arrangeEventList(parts, icons);
      for (const [at, icon] of icons.entries()) icon.popIn(POP * at);
    },
  );
  tween(node)
    .wait(HOP)
    .call(() => icons.find(({ point }) => point)?.hop())
    .repeat()
    .start();
  parts.listBg.touch = {};
  parts.listBg.touchPad = 30;
  onTap(node.find('dim')!, () => node.close(), { pressed() {} });
  return node;
}
