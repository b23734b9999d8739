import type { WindowName } from '../contracts/windows.ts';
import { hasClaimable, nearness } from '../core/rewardList.ts';
import { isRecord } from '../core/shape.ts';
import { Global, Main, PlayerInfo } from '../singletons.ts';
import { noticeRewards, noticeTitle } from './centre/noticeRules.ts';
import { pageEvents } from './currentEvents.ts';
import { doubleEvent, hasDoubleRedDot } from './double/doubleRules.ts';
import { hasLuxuryRedDot } from './luxury/luxuryRules.ts';
import { canTakePart, type PageEvent } from './pageEvents.ts';
import { hasStonesRedDot, stonesRecord } from './stones/stonesRules.ts';
import { hasWishRedDot, wishRecord } from './wish/wishRules.ts';

/** An icon in the event centre. */
export interface Entry {
  /** Also the name of its picture. */
  id: string;
  title: string;
  /** End time in ms, for the countdown. Some entries have none. */
  end?: number;
  /** Returns whether there is a reward to claim. */
  hasRedDot(): boolean;
  /** Returns the progress towards the next reward, from 0 to 1. It stays 0 until the reward is nearly reached. */
  nearness?(): number;
  open(): void;
}

type EventWindow = Extract<WindowName, 'mrhlNode' | 'xuyuan' | 'pvpZS' | 'fanbei' | 'zhuanpan' | 'noticeNode'>;

const windowEntry = (name: EventWindow, id: string, title: string, hasRedDot: () => boolean, end?: number): Entry => ({
  id,
  title,
  end,
  hasRedDot,
  open: () => Main.open(name),
});

const pageEntry = ({ name, title, end, rewards }: PageEvent): Entry => ({
  id: name,
  title,
  // The meal event never ends, so it has no countdown.
  ...(name !== 'dayGift' && { end }),
  hasRedDot: () => hasClaimable(rewards),
  nearness: () => nearness(rewards),
  open: () => Main.open('activityPage', name),
});

/**
 * Returns the icons in display order: events with their own window first, then the event pages, and the announcement
 * last.
 */
export function entries(): Entry[] {
  const icons: Entry[] = [];
  if (!Global.cantPay && isRecord(PlayerInfo.userData.mrhl)) {
    icons.push(windowEntry('mrhlNode', 'mrhl', '每日豪礼', hasLuxuryRedDot));
  }
  const wishes = Global.payGame ? wishRecord() : undefined;
  if (wishes) icons.push(windowEntry('xuyuan', 'xuyuan', '神魔许愿', hasWishRedDot, wishes.end));
  const stones = Global.payGame ? stonesRecord() : undefined;
  if (stones) icons.push(windowEntry('pvpZS', 'pvpZS', '专属神石', hasStonesRedDot, stones.end));
  const double = doubleEvent();
  if (double) icons.push(windowEntry('fanbei', 'diamondZP', double.title ?? '翻倍大爆击', hasDoubleRedDot, double.end));
  const pages = pageEvents.filter(canTakePart).map(pageEntry);
  const beforeWheel = pages.filter(({ id }) => id === 'dayGift' || id === 'xinshou');
  icons.push(
    ...beforeWheel,
    windowEntry('zhuanpan', 'zhuanpan', '狂欢转盘', () => false),
    ...pages.filter((page) => !beforeWheel.includes(page)),
    windowEntry('noticeNode', 'notice', noticeTitle(), () => hasClaimable(noticeRewards)),
  );
  return icons;
}

/** Returns whether any icon in the event centre has a reward to claim. */
export const hasEventsRedDot = (): boolean => entries().some(({ hasRedDot }) => hasRedDot());
