import { now } from '../../core/now.ts';
import { fingerprint, hasClaimable, type RewardList } from '../../core/rewardList.ts';
import { pageTip } from '../../core/tip.ts';
import type { EventName } from '../../data/events.ts';
import { after } from '../../engine/clock.ts';
import { ScrollList } from '../../engine/scroll.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { FullScreenWindow, type ScreenArea } from '../../ui/fullScreenWindow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { rewardRowOf } from '../../ui/rewardListRow.ts';
import { REWARD_ROW, RewardRow } from '../../ui/rewardRow.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { pageEvents } from '../currentEvents.ts';
import { closeEventCentre } from '../goToStore.ts';
import { canTakePart, type PageEvent } from '../pageEvents.ts';
import { buildOrClose } from '../shared/buildOrClose.ts';
import { dateText, todayText } from '../shared/dates.ts';
import { arrangeEventPage, decorateSpareSpace, eventPageLayout, offsetOfTab } from './eventPageLayout.ts';

const ROW_STEP = REWARD_ROW.page.height + REWARD_ROW.gap;

const showEventOver = (): void => pageTip('该活动已结束', 2);

/** Returns the mealtimes of the meal event, or the period in which an event counts the player's progress. */
function periodText({ kind, config, start, end, claimableFrom = end }: PageEvent): string {
  const mealtimes = [config.getTime1, config.getTime2].flatMap((times) => times?.join('至') ?? []);
  if (mealtimes.length > 0) return mealtimes.join('  和  ');
  return kind?.daily ? todayText(start) : `${dateText(start)} 至 ${dateText(claimableFrom)}`;
}

/** Returns whether the event is over and its page has to close. Some pages stay open to show the missed rewards. */
const mustClose = ({ kind, end }: PageEvent): boolean => now() >= end && (!kind || Boolean(kind.closesAtEnd));

/** Returns the index of the row to scroll to: the first claimable reward, or else the first unclaimed one. */
function firstRow({ size, state }: RewardList): number {
  const states = Array.from({ length: size }, (_, index) => state(index));
  const claimable = states.indexOf('take');
  if (claimable >= 0) return claimable;
  const unclaimed = states.findIndex((state) => state !== 'taken');
  return Math.max(0, unclaimed);
}

/** Creates the event page: the rewards of one event, below tabs for all running events. */
export function activityPage(eventName: EventName): GameWindow | undefined {
  let events = pageEvents.filter(canTakePart);
  const initial = events.find(({ name }) => name === eventName);
  if (!initial) {
    showEventOver();
    return undefined;
  }
  let chosen = initial;

  const { node, parts } = eventPageLayout(chooseTab);
  const { leftNode, scrollViewNode, activityTitleLb, timeLb, desc, myRankLb, backBtn } = parts;
  const list = scrollViewNode.add(
    new ScrollList({
      width: 714,
      height: 1,
      rowHeight: REWARD_ROW.page.height,
      gap: REWARD_ROW.gap,
      make: () => new RewardRow(),
      fill: (row, index: number) => row.show(rewardRowOf(chosen.rewards, index)),
    }),
  );

  function chooseTab(index: number): void {
    if (events[index] === chosen) return;
    chosen = events[index];
    showPage();
    showTabs();
    stopTweens(scrollViewNode);
    scrollViewNode.opacity = 0;
    tween(scrollViewNode).to(0.15, { opacity: 255 }).start();
    stopTweens(leftNode);
    tween(leftNode)
      .to(0.25, { offset: offsetOfTab(index) }, 'quadOut')
      .start();
  }
  function showTabs(): void {
    leftNode.items = events.map((event) => ({
      picture: `event/${event.name}`,
      title: event.title,
      chosen: event === chosen,
      point: event !== chosen && hasClaimable(event.rewards),
    }));
  }
  function showOwnRank(): void {
    myRankLb.text = chosen.ownRank?.() ?? '';
  }
  function showPage(): void {
    buildOrClose(window, fillPage);
  }
  function fillPage(): void {
    const { title, rewards: ladder } = chosen;
    showOwnRank();
    activityTitleLb.text = title;
    timeLb.text = periodText(chosen);
    desc.text = chosen.desc;
    list.height = arrangeEventPage(parts, space);
    list.y = -list.height / 2;
    list.items = Array.from({ length: ladder.size }, (_, index) => index);
    const row = firstRow(ladder);
    list.offset = ROW_STEP * (row + 1) > list.height ? ROW_STEP * row : 0;
    decorateSpareSpace(parts, list.height, ladder.size);
  }

  let space: ScreenArea;
  const window = new FullScreenWindow(node, (newSpace) => {
    space = newSpace;
    showPage();
  });
  onTap(backBtn, () => window.close());

  // Other events may run on a new day. Keep the one that the player is looking at until they leave it.
  watchRecords(
    window,
    () => pageEvents,
    () => {
      events = pageEvents.filter(canTakePart);
      const same = events.find(({ name }) => name === chosen.name);
      if (same) chosen = same;
      else events.unshift(chosen);
      showPage();
      showTabs();
      leftNode.offset = offsetOfTab(events.indexOf(chosen));
    },
  );
  watchRecords(window, () => events.map(({ rewards: ladder }) => hasClaimable(ladder)).join(), showTabs);
  watchRecords(window, () => chosen.ownRank?.(), showOwnRank);
  watchRecords(
    list,
    () => fingerprint(chosen.rewards),
    () => {
      list.items = [...list.items];
    },
  );
  watchRecords(
    window,
    () => mustClose(chosen),
    (closes) => {
      if (closes) closeEventCentre(() => after(0.5, showEventOver));
    },
  );
  return window;
}
