import { itemCount } from '../../core/bag.ts';
import { isMatchFragment } from '../../core/gains.ts';
import { yuekaLastTime } from '../../core/monthCards.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { bookConfig, itemConfig } from '../../data/items.ts';
import { fragmentOf, skillText, techText } from '../../data/matchSkills.ts';
import { cardOf } from '../../data/monthCards.ts';
import { lookOf } from '../../ui/gainLook.ts';
import type { Stepper } from '../../ui/stepper.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { type ItemMode, itemLayout } from './itemLayout.ts';

/** Returns the remaining time of a month card: in days and hours, or on the last hour in minutes and seconds. */
function cardTimeText(card: 0 | 1): string {
  const left = yuekaLastTime(card);
  if (!left) return '未购买';
  const { d, h, m, s } = left;
  const days = d > 0 ? `${d}天` : '';
  const hours = h > 0 ? `${h}小时` : '';
  if (days || hours) return `剩余${days}${hours}`;
  const minutes = m > 0 ? `${m}分钟` : '';
  const seconds = s > 0 ? `${String(s).padStart(2, '0')}秒` : '';
  return `剩余${minutes}${seconds}`;
}

function ownedText(id: number, lv?: string): string {
  const card = cardOf(id);
  if (card !== undefined) return cardTimeText(card);
  return id === ITEM.matchExperience || isMatchFragment(id) ? '' : `拥有：${itemCount(id, lv)}`;
}

function textsOf(id: number, lv?: string): { name: string; desc: string } | undefined {
  const fragment = isMatchFragment(id) ? fragmentOf(id) : undefined;
  if (fragment) return { name: fragment.name, desc: id > 9000 ? techText(id % 1000) : skillText(id % 1000) };
  const book = id === ITEM.book ? bookConfig[Number(lv?.slice(1))] : undefined;
  return book ? { name: `古书残卷·${book.name}`, desc: book.desc } : itemConfig[id];
}

/** Creates the window of an item. Returns undefined if there is no such item. */
export function itemView(mode: ItemMode, id: number, lv?: string) {
  const texts = textsOf(id, lv);
  if (!texts) return undefined;
  const look = lookOf({ kind: 'item', id, num: 1, lv });
  const { node, parts } = itemLayout(mode, look.grade);
  parts.name.text = texts.name;
  parts.desc.text = texts.desc;
  parts.item.show({ ...look, count: '' });
  watchRecords(
    node,
    () => ownedText(id, lv),
    (text) => {
      parts.num.text = text;
    },
  );
  return { node, parts };
}

interface CountOptions {
  first: number;
  /** Returns the highest number that can be chosen at the moment. */
  max(): number;
  /** Returns the message for a player who tries to choose more. */
  limitText(max: number): string;
  /** Called with the first number, and after each change. */
  onChange(count: number): void;
}

/** Lets the player choose a number from 1 on with a stepper. */
export function chooseCount(stepper: Stepper, { first, max, limitText, onChange }: CountOptions): void {
  let count = 0;
  const choose = (next: number): boolean => {
    if (next < 1) return false;
    count = next;
    stepper.count = count;
    onChange(count);
    return true;
  };
  stepper.less = () => choose(count - 1);
  stepper.more = () => {
    if (count < max()) return choose(count + 1);
    tip(limitText(max()));
    return false;
  };
  choose(first);
}
