import { checkConnect } from '../core/connection.ts';
import { lockedText } from '../core/features.ts';
import type { Gain } from '../core/gains.ts';
import { claimReward, type RewardList, type RewardState } from '../core/rewardList.ts';
import { tip } from '../core/tip.ts';
import { game, Main } from '../singletons.ts';
import { lookOf } from './gainLook.ts';
import type { RewardRowContent } from './rewardRow.ts';

/** State and text of a row for each state of its reward. */
const ROW_STATES = {
  claimable: { state: 'claimable', text: '领取' },
  blocked: { state: 'blocked', text: '领取' },
  reachable: { state: 'reachable', text: '前往' },
  disabled: { state: 'disabled', text: '领取' },
  unreached: { state: 'waiting', text: '未达到' },
  tooEarly: { state: 'waiting', text: '时间未到' },
  unranked: { state: 'waiting', text: '未上榜' },
  superseded: { state: 'unavailable', text: '' },
  ineligible: { state: 'unavailable', text: '不符合' },
  expired: { state: 'unavailable', text: '已过期' },
  claimed: { state: 'claimed', text: '已领取' },
} as const satisfies Record<Exclude<RewardState, 'scheduled'>, Pick<RewardRowContent, 'state' | 'text'>>;

/** Returns the cells for some gains. A tap on an item opens its details. */
const giftsOf = (gains: readonly Gain[]) =>
  gains.map((gain) => {
    const tapped = gain.kind === 'item' && (() => Main.open('itemDetailsNode', gain.id, gain.lv));
    return { ...lookOf(gain), times: true, ...(tapped && { tapped }) };
  });

function stateAndText(list: RewardList, state: RewardState): Pick<RewardRowContent, 'state' | 'text'> {
  // The player can only reach these goals in the store, which may still be locked.
  const locked = state === 'reachable' && lockedText('store');
  if (locked) return { state: 'blocked', text: locked };
  if (state === 'scheduled') return { state: 'waiting', text: `${list.claimDay}领取` };
  return ROW_STATES[state];
}

/** Returns the row for a reward of a list. When the player claims the reward, it flies from the button. */
export function rewardRowOf(list: RewardList, index: number): RewardRowContent {
  return {
    ...stateAndText(list, list.state(index)),
    title: list.title(index),
    progress: list.progress?.(index),
    gifts: list.placeholders?.(index) ?? giftsOf(list.gifts(index)),
    tapped(button) {
      if (list.online && checkConnect()) return;
      const state = list.state(index);
      if (state === 'reachable') list.openGoal?.();
      else if (state === 'claimable') game.getGiftAct(claimReward(list, index), { from: button.toWorld() });
      else tip(list.reason?.(index) ?? '要求未达到');
    },
  };
}
