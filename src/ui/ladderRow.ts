import { checkConnect } from '../core/connection.ts';
import { lockedText } from '../core/features.ts';
import type { Gain } from '../core/gains.ts';
import { type RewardList, type RewardState, take } from '../core/rewardList.ts';
import { tip } from '../core/tip.ts';
import { game, Main } from '../singletons.ts';
import { lookOf } from './gainLook.ts';
import type { RewardRowContent } from './rewardRow.ts';

/** State and text of a row for each status of its reward. */
const STANDS = {
  take: { state: 'take', text: '领取' },
  ask: { state: 'ask', text: '领取' },
  go: { state: 'go', text: '前往' },
  ahead: { state: 'ahead', text: '领取' },
  short: { state: 'waiting', text: '未达到' },
  early: { state: 'waiting', text: '时间未到' },
  later: { state: 'waiting', text: '领取' },
  unranked: { state: 'waiting', text: '未上榜' },
  passed: { state: 'over', text: '' },
  missed: { state: 'over', text: '不符合' },
  over: { state: 'over', text: '已过期' },
  taken: { state: 'taken', text: '已领取' },
} as const satisfies Record<RewardState, Pick<RewardRowContent, 'state' | 'text'>>;

const looks = (gifts: readonly Gain[]) =>
  gifts.map((gain) => {
    const tapped = gain.kind === 'item' && (() => Main.open('itemDetailsNode', gain.id, gain.lv));
    return { ...lookOf(gain), times: true, ...(tapped && { tapped }) };
  });

/** Returns the row for a reward. When the player takes the reward, it flies from the button. */
export function rewardRowOf(ladder: RewardList, at: number): RewardRowContent {
  const stand = ladder.state(at);
  // Every `go` of a ladder leads to the store, which may still be locked.
  const locked = stand === 'go' ? lockedText('store') : undefined;
  return {
    ...STANDS[stand],
    ...(locked && { state: 'ask', text: locked }),
    ...(stand === 'later' && { text: `${ladder.day}领取` }),
    title: ladder.title(at),
    progress: ladder.progress?.(at),
    gifts: ladder.looks?.(at) ?? looks(ladder.gifts(at)),
    tapped(button) {
      if (ladder.online && checkConnect()) return;
      const stand = ladder.state(at);
      if (stand === 'go') ladder.go?.();
      else if (stand === 'take') game.getGiftAct(take(ladder, at), { from: button.toWorld() });
      else tip(ladder.why?.(at) ?? '要求未达到');
    },
  };
}
