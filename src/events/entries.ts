import type { WindowName } from '../contracts/windows.ts';
import { hasClaimable, nearness } from '../core/rewardList.ts';
import { isRecord } from '../core/shape.ts';
import { Global, Main, PlayerInfo } from '../singletons.ts';
import { noticeLadder, noticeTitle } from './centre/noticeRules.ts';
import { pageEvents } from './currentEvents.ts';
import { doubleEvent, hasDoubleRedDot } from './double/doubleRules.ts';
import { hasLuxuryRedDot } from './luxury/luxuryRules.ts';
import { type OpenEvent, takesPart } from './openEvents.ts';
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
  near?(): number;
  open(): void;
}

type EventWindow = Extract<WindowName, 'mrhlNode' | 'xuyuan' | 'pvpZS' | 'fanbei' | 'zhuanpan' | 'noticeNode'>;

const windowed = (name: EventWindow, id: string, title: string, calls: () => boolean, end?: number): Entry => ({
  id,
  title,
  end,
  hasRedDot: calls,
  open: () => Main.open(name),
});

const paged = ({ name, title, end, ladder }: OpenEvent): Entry => ({
  id: name,
  title,
  ...(name !== 'dayGift' && { end }),
  hasRedDot: () => hasClaimable(ladder),
  near: () => nearness(ladder),
  open: () => Main.open('activityPage', name),
});

/**
 * Returns the icons in display order: events with their own window first, then the event pages, and the announcement
 * last.
 */
export function entries(): Entry[] {
  const [wishes, stones] = Global.payGame ? [wishRecord(), stonesRecord()] : [];
  const found: Entry[] = [];
  if (!Global.cantPay && isRecord(PlayerInfo.userData.mrhl))
    found.push(windowed('mrhlNode', 'mrhl', '每日豪礼', hasLuxuryRedDot));
  if (wishes) found.push(windowed('xuyuan', 'xuyuan', '神魔许愿', hasWishRedDot, wishes.end));
  if (stones) found.push(windowed('pvpZS', 'pvpZS', '专属神石', hasStonesRedDot, stones.end));
  const double = doubleEvent();
  if (double) found.push(windowed('fanbei', 'diamondZP', double.title ?? '翻倍大爆击', hasDoubleRedDot, double.end));
  const pages = pageEvents.filter(takesPart).map(paged);
  const early = pages.filter(({ id }) => id === 'dayGift' || id === 'xinshou');
  found.push(
    ...early,
    windowed('zhuanpan', 'zhuanpan', '狂欢转盘', () => false),
    ...pages.filter((page) => !early.includes(page)),
    windowed('noticeNode', 'notice', noticeTitle(), () => hasClaimable(noticeLadder)),
  );
  return found;
}

/** Returns whether any icon in the event centre has a reward to claim. */
export const hasEventsRedDot = (): boolean => entries().some(({ hasRedDot }) => hasRedDot());
