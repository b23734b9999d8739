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

/** What the event centre shows as an icon. */
export interface Entry {
  /** Names its picture. */
  id: string;
  title: string;
  /** When it ends; some never do. */
  end?: number;
  /** Something can be taken. */
  calls(): boolean;
  /** How much of the way to the next reward lies behind, once that is nearly reached. */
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

/** Events with rooms of their own stand in front; the wheel comes between the pages, and the news last. */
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

/** Something can be taken anywhere in the centre. */
export const eventsCall = (): boolean => entries().some(({ calls }) => calls());
