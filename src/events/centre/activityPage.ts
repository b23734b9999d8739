import { now } from '../../core/now.ts';
import { fingerprint, hasClaimable, type RewardList } from '../../core/rewardList.ts';
import { pageTip } from '../../core/tip.ts';
import type { EventName } from '../../data/events.ts';
import { after } from '../../engine/clock.ts';
import { ScrollList } from '../../engine/scroll.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { FullScreenWindow, type Space } from '../../ui/fullScreenWindow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { rewardRowOf } from '../../ui/ladderRow.ts';
import { REWARD_ROW, RewardRow } from '../../ui/rewardRow.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { pageEvents } from '../currentEvents.ts';
import { type OpenEvent, takesPart } from '../openEvents.ts';
import { build } from '../room/build.ts';
import { dateText, todayText } from '../room/dates.ts';
import { closeEventCentre } from '../toStore.ts';
import { arrangeEventPage, eventPageLayout, fillSpare, offsetOfTag } from './eventPageLayout.ts';

const PITCH = REWARD_ROW.page.height + REWARD_ROW.gap;

const sayOver = (): void => pageTip('该活动已结束', 2);

function periodText({ kind, config: { getTime1, getTime2 }, start, end, rewards = end }: OpenEvent): string {
  const meals = [getTime1, getTime2].flatMap((times) => times?.join('至') ?? []);
  if (meals.length > 0) return meals.join('  和  ');
  return kind?.daily ? todayText(start) : `${dateText(start)} 至 ${dateText(rewards)}`;
}

/** Returns whether the event is over and its page has to close. Other pages stay open to show the missed rewards. */
const hasClosed = ({ kind, end }: OpenEvent): boolean => now() >= end && (!kind || Boolean(kind.closes));

/** Returns the index of the row to scroll to: the first claimable reward, or else the first unclaimed one. */
function firstRow({ size, state }: RewardList): number {
  const stands = Array.from({ length: size }, (_, at) => state(at));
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
  let events = pageEvents.filter(takesPart);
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
      fill: (row, at: number) => row.show(rewardRowOf(chosen.ladder, at)),
    }),
  );

  function showTags(): void {
    leftNode.items = events.map((event) => ({
      picture: `event/${event.name}`,
      title: event.title,
      chosen: event === chosen,
      point: event !== chosen && hasClaimable(event.ladder),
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
  const room = new FullScreenWindow(node, (present) => {
    space = present;
    showPage();
  });
  onTap(backBtn, () => room.close());

  // A new day brings other events. The one that the player is looking at stays until they leave it.
  watchRecords(
    room,
    () => pageEvents,
    () => {
      events = pageEvents.filter(takesPart);
      const same = events.find(({ name }) => name === chosen.name);
      if (same) chosen = same;
      else events.unshift(chosen);
      showPage();
      showTags();
      leftNode.offset = offsetOfTag(events.indexOf(chosen));
    },
  );
  watchRecords(room, () => events.map(({ ladder }) => hasClaimable(ladder)).join(), showTags);
  watchRecords(room, () => chosen.own?.(), showOwn);
  watchRecords(
    list,
    () => fingerprint(chosen.ladder),
    () => {
      list.items = [...list.items];
    },
  );
  watchRecords(
    room,
    () => hasClosed(chosen),
    (closed) => {
      if (closed) closeEventCentre(() => after(0.5, sayOver));
    },
  );
  return room;
}
