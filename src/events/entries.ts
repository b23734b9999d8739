import type { WindowName } from '../contracts/windows.ts';
import { nearness, waits } from '../core/ladder.ts';
import { isRecord } from '../core/shape.ts';
import { Global, Main, PlayerInfo } from '../singletons.ts';
import { noticeLadder, noticeTitle } from './centre/noticeRules.ts';
import { doubleCalls, doubleEvent } from './double/doubleRules.ts';
import { luxuryCalls } from './luxury/luxuryRules.ts';
import { type OpenEvent, takesPart } from './openEvents.ts';
import { present } from './present.ts';
import { stoneEvent, stonesCall } from './stones/stonesRules.ts';
import { wish, wishCalls } from './wish/wishRules.ts';

/** An icon in the event centre. */
export interface Entry {
  /** Also the name of its picture. */
  id: string;
  title: string;
  /** End time in ms, for the countdown. Some entries have none. */
  end?: number;
  /** Returns whether there is a reward to claim. */
  calls(): boolean;
  /** Returns the progress towards the next reward, from 0 to 1. It stays 0 until the reward is nearly reached. */
  near?(): number;
  open(): void;
}

type EventWindow = Extract<WindowName, 'mrhlNode' | 'xuyuan' | 'pvpZS' | 'fanbei' | 'zhuanpan' | 'noticeNode'>;

const windowed = (name: EventWindow, id: string, title: string, calls: () => boolean, end?: number): Entry => ({
  id,
  title,
  end,
  calls,
  open: () => Main.open(name),
});

const paged = ({ name, title, end, ladder }: OpenEvent): Entry => ({
  id: name,
  title,
  ...(name !== 'dayGift' && { end }),
  calls: () => waits(ladder),
  near: () => nearness(ladder),
  open: () => Main.open('activityPage', name),
});

/**
 * Returns the icons in display order: events with their own window first, then the event pages, and the announcement
 * last.
 */
export function entries(): Entry[] {
  const [wishes, stones] = Global.payGame ? [wish(), stoneEvent()] : [];
  const found: Entry[] = [];
  if (!Global.cantPay && isRecord(PlayerInfo.userData.mrhl))
    found.push(windowed('mrhlNode', 'mrhl', '每日豪礼', luxuryCalls));
  if (wishes) found.push(windowed('xuyuan', 'xuyuan', '神魔许愿', wishCalls, wishes.end));
  if (stones) found.push(windowed('pvpZS', 'pvpZS', '专属神石', stonesCall, stones.end));
  const double = doubleEvent();
  if (double) found.push(windowed('fanbei', 'diamondZP', double.title ?? '翻倍大爆击', doubleCalls, double.end));
  const pages = present.filter(takesPart).map(paged);
  const early = pages.filter(({ id }) => id === 'dayGift' || id === 'xinshou');
  found.push(
    ...early,
    windowed('zhuanpan', 'zhuanpan', '狂欢转盘', () => false),
    ...pages.filter((page) => !early.includes(page)),
    windowed('noticeNode', 'notice', noticeTitle(), () => waits(noticeLadder)),
  );
  return found;
}

/** Returns whether any icon in the event centre has a reward to claim. */
export const eventsCall = (): boolean => entries().some(({ calls }) => calls());
