import { PlayerInfo } from '../singletons.ts';
import type { Reward } from '../ui/itemCell.ts';
import { getStoreMoneyBaseNum } from './economy.ts';
import { type Counted, type Gain, grant } from './gains.ts';

/** Where the player stands with a reward. */
export type Stand =
  | 'take'
  /** The button answers why not yet. */
  | 'ask'
  /** The button leads to where the goal is reached. */
  | 'go'
  /** The button is grey until then. */
  | 'ahead'
  | 'short'
  | 'early'
  /** On the day that the ladder names. */
  | 'later'
  | 'unranked'
  /** The player has another reward instead. */
  | 'passed'
  | 'missed'
  | 'over'
  | 'taken';

/** Rewards on the way to their goals: the tiers of an event, the days of a sign-in, the quests of a list. */
export interface Ladder {
  readonly size: number;
  title(at: number): string;
  gifts(at: number): readonly Gain[];
  /** What stands for gifts that are only drawn when they are taken. */
  looks?(at: number): readonly Reward[] | undefined;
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
export function take(ladder: Ladder, at: number): Counted[] {
  if (ladder.stand(at) !== 'take') return [];
  const gifts = ladder.gifts(at);
  ladder.mark(at);
  const gains = grant(gifts);
  PlayerInfo.saveUserData('userData');
  return gains;
}

/** Changes whenever one of its rows has something new to say. Gold is worth more with every stage. */
export function fingerprint({ size, title, stand, progress }: Ladder): string {
  let text = `${getStoreMoneyBaseNum().value} `;
  for (let at = 0; at < size; at++) text += `${title(at)}${stand(at)}${progress?.(at)[0] ?? ''} `;
  return text;
}
