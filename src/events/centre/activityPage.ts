import { fingerprint, type Ladder, waits } from '../../core/ladder.ts';
import { now } from '../../core/now.ts';
import { pageTip } from '../../core/tip.ts';
import type { EventName } from '../../data/events.ts';
import { after } from '../../engine/clock.ts';
import { ScrollList } from '../../engine/scroll.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { follow } from '../../ui/follow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { taskOf } from '../../ui/ladderRow.ts';
import { REWARD_ROW, RewardRow } from '../../ui/rewardRow.ts';
import { Room, type Space } from '../../ui/room.ts';
import { onTap } from '../../ui/tap.ts';
import { type OpenEvent, takesPart } from '../openEvents.ts';
import { present } from '../present.ts';
import { build } from '../room/build.ts';
import { dateText, todayText } from '../room/dates.ts';
import { leaveCentre } from '../toStore.ts';
import { arrangeEventPage, eventPageLayout, fillSpare, offsetOfTag } from './eventPageLayout.ts';

const PITCH = REWARD_ROW.page.height + REWARD_ROW.gap;

const sayOver = (): void => pageTip('该活动已结束', 2);

function periodText({ kind, written: { getTime1, getTime2 }, start, end, rewards = end }: OpenEvent): string {
  const meals = [getTime1, getTime2].flatMap((times) => times?.join('至') ?? []);
  if (meals.length > 0) return meals.join('  和  ');
  return kind?.daily ? todayText(start) : `${dateText(start)} 至 ${dateText(rewards)}`;
}

/** Returns whether the event is over and its page has to close. Other pages stay open to show the missed rewards. */
const hasClosed = ({ kind, end }: OpenEvent): boolean => now() >= end && (!kind || Boolean(kind.closes));

/** Returns the index of the row to scroll to: the first claimable reward, or else the first unclaimed one. */
function firstRow({ size, stand }: Ladder): number {
  const stands = Array.from({ length: size }, (_, at) => stand(at));
  const waiting = stands.indexOf('take');
  return waiting >= 0
    ? waiting
    : Math.max(
        0,
        stands.findIndex((one) => one !== 'taken'),
      );
}

/** Creates the event page: the rewards of the event `first`, below tabs for all running events. */
export function activityPage(first: EventName): GameWindow | undefined {
  let events = present.filter(takesPart);
  const wanted = events.find(({ name }) => name === first);
  if (!wanted) {
    sayOver();
    return undefined;
  }
  let chosen = wanted;

  const { node, parts } = eventPageLayout((at) => {
    if (events[at] === chosen) return;
    chosen = events[at];
    showPage();
    showTags();
    stopTweens(scrollViewNode);
    scrollViewNode.opacity = 0;
    tween(scrollViewNode).to(0.15, { opacity: 255 }).start();
    stopTweens(leftNode);
    tween(leftNode)
      .to(0.25, { offset: offsetOfTag(at) }, 'quadOut')
      .start();
  });
  const { leftNode, scrollViewNode, activityTitleLb, timeLb, desc, myRankLb, backBtn } = parts;
  const list = scrollViewNode.add(
    new ScrollList({
      width: 714,
      height: 1,
      rowHeight: REWARD_ROW.page.height,
      gap: REWARD_ROW.gap,
      make: () => new RewardRow(),
      fill: (row, at: number) => row.show(taskOf(chosen.ladder, at)),
    }),
  );

  function showTags(): void {
    leftNode.items = events.map((event) => ({
      picture: `event/${event.name}`,
      title: event.title,
      chosen: event === chosen,
      point: event !== chosen && waits(event.ladder),
    }));
  }
  const showOwn = () => {
    myRankLb.text = chosen.own?.() ?? '';
  };
  const showPage = () => build(room, fillPage);
  function fillPage(): void {
    const { title, ladder } = chosen;
    showOwn();
    activityTitleLb.text = title;
    timeLb.text = periodText(chosen);
    desc.text = chosen.desc;
    list.height = arrangeEventPage(parts, space);
    list.y = -list.height / 2;
    list.items = Array.from({ length: ladder.size }, (_, at) => at);
    const row = firstRow(ladder);
    list.offset = PITCH * (row + 1) > list.height ? PITCH * row : 0;
    fillSpare(parts, list.height, ladder.size);
  }

  let space: Space;
  const room = new Room(node, (present) => {
    space = present;
    showPage();
  });
  onTap(backBtn, () => room.close());

  // A new day brings other events. The one that the player is looking at stays until they leave it.
  follow(
    room,
    () => present,
    () => {
      events = present.filter(takesPart);
      const same = events.find(({ name }) => name === chosen.name);
      if (same) chosen = same;
      else events.unshift(chosen);
      showPage();
      showTags();
      leftNode.offset = offsetOfTag(events.indexOf(chosen));
    },
  );
  follow(room, () => events.map(({ ladder }) => waits(ladder)).join(), showTags);
  follow(room, () => chosen.own?.(), showOwn);
  follow(
    list,
    () => fingerprint(chosen.ladder),
    () => {
      list.items = [...list.items];
    },
  );
  follow(
    room,
    () => hasClosed(chosen),
    (closed) => {
      if (closed) leaveCentre(() => after(0.5, sayOver));
    },
  );
  return room;
}
