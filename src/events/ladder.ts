import { checkConnect } from '../core/connection.ts';
import { getStoreMoneyBaseNum } from '../core/economy.ts';
import { lockedText } from '../core/features.ts';
import { type Gain, grant } from '../core/gains.ts';
import { tip } from '../core/tip.ts';
import type { EventGift } from '../data/events.ts';
import { game, Main, PlayerInfo } from '../singletons.ts';
import { lookOf } from '../ui/gainLook.ts';
import type { Task } from '../ui/rewardRow.ts';
import { gainsOf } from './gifts.ts';

/** Where the player stands with a reward, and what its row says of it. */
const STANDS = {
  take: { state: 'take', text: '领取' },
  /** The button answers why not yet. */
  ask: { state: 'ask', text: '领取' },
  go: { state: 'go', text: '前往' },
  short: { state: 'waiting', text: '未达到' },
  early: { state: 'waiting', text: '时间未到' },
  /** On the day that the ladder names. */
  later: { state: 'waiting', text: '领取' },
  unranked: { state: 'waiting', text: '未上榜' },
  /** The player has another reward instead. */
  passed: { state: 'over', text: '' },
  missed: { state: 'over', text: '不符合' },
  over: { state: 'over', text: '已过期' },
  taken: { state: 'taken', text: '已领取' },
} as const;
export type Stand = keyof typeof STANDS;

/** Rewards on the way to their goals: the tiers of an event, the days of a sign-in, the quests of a list. */
export interface Ladder {
  readonly size: number;
  title(at: number): string;
  gifts(at: number): readonly EventGift[];
  stand(at: number): Stand;
  /** How much is done of what it takes; without it there is no bar. */
  progress?(at: number): readonly [value: number, need: number];
  mark(at: number): void;
  /** Where the goal is reached. */
  go?(): void;
  /** Why it can't be taken. */
  why?(at: number): string;
  /** When its rewards can be taken, all at once. */
  day?: string;
  /** Nothing is taken while the connection is lost. */
  online?: true;
}

/** Something can be taken. */
export function waits({ size, stand }: Ladder): boolean {
  for (let at = 0; at < size; at++) if (stand(at) === 'take') return true;
  return false;
}

/** From this share of the way on a reward is nearly the player's. */
const NEAR = 0.7;

/** How much of the way to the next reward lies behind, once it is nearly reached; else 0. */
export function nearness({ size, stand, progress }: Ladder): number {
  for (let at = 0; progress && at < size; at++) {
    if (stand(at) !== 'short' && stand(at) !== 'go') continue;
    const [value, need] = progress(at);
    return value >= NEAR * need ? value / need : 0;
  }
  return 0;
}

/** Marks a reward as taken and gives it, in one save. Nothing, when it can't be taken. */
export function take(ladder: Ladder, at: number): Gain[] {
  if (ladder.stand(at) !== 'take') return [];
  const gains = gainsOf(ladder.gifts(at));
  ladder.mark(at);
  grant(gains);
  PlayerInfo.saveUserData('userData');
  return gains;
}

const looks = (gifts: readonly EventGift[]) =>
  gainsOf(gifts).map((gain) => {
    const look = lookOf(gain);
    const tapped = gain.kind === 'item' && (() => Main.open('itemDetailsNode', gain.id, gain.lv));
    return { ...look, count: `x${look.count}`, ...(tapped && { tapped }) };
  });

/** A reward as a row of a list; claimed, it flies from its button. */
export function taskOf(ladder: Ladder, at: number): Task {
  const stand = ladder.stand(at);
  // All ways lead to the store.
  const locked = stand === 'go' ? lockedText('store') : undefined;
  return {
    ...STANDS[stand],
    ...(locked && { state: 'ask', text: locked }),
    ...(stand === 'later' && { text: `${ladder.day}领取` }),
    title: ladder.title(at),
    progress: ladder.progress?.(at),
    gifts: looks(ladder.gifts(at)),
    tapped(button) {
      if (ladder.online && checkConnect()) return;
      const stand = ladder.stand(at);
      if (stand === 'go') ladder.go?.();
      else if (stand === 'take') game.getGiftAct(take(ladder, at), { from: button.toWorld(), shown: true });
      else tip(ladder.why?.(at) ?? '要求未达到');
    },
  };
}

/** Changes whenever one of its rows has something new to say. Gold is worth more with every stage. */
export function newsOf({ size, title, stand, progress }: Ladder): string {
  let text = `${getStoreMoneyBaseNum().value} `;
  for (let at = 0; at < size; at++) text += `${title(at)}${stand(at)}${progress?.(at)[0] ?? ''} `;
  return text;
}
