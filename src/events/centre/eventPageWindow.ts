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

const showEventOver = (): void => pageTip('该活动已结束', { timeScale: 2 });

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
  const claimable = states.indexOf('claimable');
  if (claimable >= 0) return claimable;
  const unclaimed = states.findIndex((state) => state !== 'claimed');
  return Math.max(0, unclaimed);
}

const createRewardList = (rewards: () => RewardList) =>
  new ScrollList({
    width: 714,
    height: 1,
    rowHeight: REWARD_ROW.page.height,
    gap: REWARD_ROW.gap,
    make: () => new RewardRow(),
    fill: (row, index: number) => row.show(rewardRowOf(rewards(), index)),
  });

/** The event page. It shows the chosen event and keeps its tabs and rewards up to date. */
class EventPage {
  readonly #layout = eventPageLayout((index) => this.#chooseTab(index));
  readonly #parts = this.#layout.parts;
  readonly #list = this.#parts.scrollViewNode.add(createRewardList(() => this.#chosen.rewards));
  readonly window: GameWindow = new FullScreenWindow(this.#layout.node, (space) => {
    this.#space = space;
    this.#showPage();
  });
  /** The events that have a tab. */
  #events: PageEvent[];
  #chosen: PageEvent;
  /** The window sets it before it shows the page for the first time. */
  #space!: ScreenArea;

  constructor(events: PageEvent[], chosen: PageEvent) {
    this.#events = events;
    this.#chosen = chosen;
    onTap(this.#parts.backBtn, () => this.window.close());
    watchRecords(
      this.window,
      () => pageEvents,
      () => this.#updateEvents(),
    );
    watchRecords(
      this.window,
      () => this.#events.map(({ rewards }) => hasClaimable(rewards)).join(),
      () => this.#showTabs(),
    );
    watchRecords(
      this.window,
      () => this.#chosen.ownRank?.(),
      () => this.#showOwnRank(),
    );
    watchRecords(
      this.#list,
      () => fingerprint(this.#chosen.rewards),
      () => {
        this.#list.items = [...this.#list.items];
      },
    );
    watchRecords(
      this.window,
      () => mustClose(this.#chosen),
      (closes) => {
        if (closes) closeEventCentre(() => after(0.5, showEventOver));
      },
    );
  }

  /** Shows tabs for the events of a new day. The chosen event keeps its tab, even if it isn't among them. */
  #updateEvents(): void {
    this.#events = pageEvents.filter(canTakePart);
    const same = this.#events.find(({ name }) => name === this.#chosen.name);
    if (same) this.#chosen = same;
    else this.#events.unshift(this.#chosen);
    this.#showPage();
    this.#showTabs();
    this.#parts.leftNode.offset = offsetOfTab(this.#events.indexOf(this.#chosen));
  }

  #chooseTab(index: number): void {
    if (this.#events[index] === this.#chosen) return;
    this.#chosen = this.#events[index];
    this.#showPage();
    this.#showTabs();
    const { leftNode, scrollViewNode } = this.#parts;
    stopTweens(scrollViewNode);
    scrollViewNode.opacity = 0;
    tween(scrollViewNode).to(0.15, { opacity: 255 }).start();
    stopTweens(leftNode);
    tween(leftNode)
      .to(0.25, { offset: offsetOfTab(index) }, 'quadOut')
      .start();
  }

  #showTabs(): void {
    this.#parts.leftNode.items = this.#events.map((event) => ({
      picture: `event/${event.name}`,
      title: event.title,
      chosen: event === this.#chosen,
      redDot: event !== this.#chosen && hasClaimable(event.rewards),
    }));
  }

  #showPage(): void {
    buildOrClose(this.window, () => {
      this.#showOwnRank();
      this.#showDescription();
      this.#showRewards();
    });
  }

  #showOwnRank(): void {
    this.#parts.myRankLb.text = this.#chosen.ownRank?.() ?? '';
  }

  #showDescription(): void {
    const { activityTitleLb, timeLb, desc } = this.#parts;
    activityTitleLb.text = this.#chosen.title;
    timeLb.text = periodText(this.#chosen);
    desc.text = this.#chosen.desc;
  }

  /** Fits the list into the space that the description leaves, and scrolls to the first claimable reward. */
  #showRewards(): void {
    const { rewards } = this.#chosen;
    const list = this.#list;
    list.height = arrangeEventPage(this.#parts, this.#space);
    list.y = -list.height / 2;
    list.items = Array.from({ length: rewards.size }, (_, index) => index);
    const row = firstRow(rewards);
    list.offset = ROW_STEP * (row + 1) > list.height ? ROW_STEP * row : 0;
    decorateSpareSpace(this.#parts, list.height, rewards.size);
  }
}

/** Creates the event page: the rewards of one event, below tabs for all running events. */
export function activityPage(eventName: EventName): GameWindow | undefined {
  const events = pageEvents.filter(canTakePart);
  const initial = events.find(({ name }) => name === eventName);
  if (!initial) {
    showEventOver();
    return undefined;
  }
  return new EventPage(events, initial).window;
}
