import { PlayerInfo } from '../singletons.ts';
import type { CellContent } from '../ui/itemCell.ts';
import { getStoreMoneyBaseNum } from './economy.ts';
import { type FixedGain, type Gain, grant } from './gains.ts';

/** State of a reward. It decides what the button beside it does. */
export type RewardState =
  | 'claimable'
  /** Can't be claimed now. Tapping the button shows the reason. */
  | 'blocked'
  /** The goal isn't reached yet. The button opens the place where the player can reach it. */
  | 'reachable'
  /** The goal isn't reached yet. The button is disabled. */
  | 'disabled'
  /** The goal isn't reached yet. There is no button. */
  | 'unreached'
  /** The goal is reached, but the event hasn't started yet. */
  | 'tooEarly'
  /** Can be claimed on `RewardList.claimDay`. */
  | 'scheduled'
  /** The player has no place in the ranking. */
  | 'unranked'
  /** The player gets another reward of the list instead. */
  | 'superseded'
  /** The reward can't be earned any more today. */
  | 'ineligible'
  | 'expired'
  | 'claimed';

/** A list of rewards with goals: the tiers of an event, the days of a sign-in calendar or the daily quests. */
export interface RewardList {
  readonly size: number;
  title(at: number): string;
  gifts(at: number): readonly Gain[];
  /** Placeholders for gifts that are only drawn when the player claims them. */
  placeholders?(at: number): readonly CellContent[] | undefined;
  state(at: number): RewardState;
  /** Returns the current and the required value of the progress bar. Without this function there is no bar. */
  progress?(at: number): readonly [value: number, need: number];
  /** Stores that the reward has been claimed. */
  markClaimed(at: number): void;
  /** Opens the place where the player can reach the goal. */
  openGoal?(): void;
  /** Returns a message that explains why the reward can't be claimed. */
  reason?(at: number): string;
  /** Day on which all rewards can be claimed, as a text. */
  claimDay?: string;
  /** Rewards can't be claimed while the connection is lost. */
  online?: true;
}

/** Returns whether any reward can be claimed. */
export function hasClaimable({ size, state }: RewardList): boolean {
  for (let at = 0; at < size; at++) if (state(at) === 'claimable') return true;
  return false;
}

/** Progress from which a reward counts as nearly reached. */
const NEAR = 0.7;

/** Returns the progress towards the next reward, from `NEAR` to 1, or 0 if it isn't nearly reached. */
export function nearness({ size, state, progress }: RewardList): number {
  for (let at = 0; progress && at < size; at++) {
    if (state(at) !== 'unreached' && state(at) !== 'reachable') continue;
    const [value, need] = progress(at);
    return value >= NEAR * need ? value / need : 0;
  }
  return 0;
}

/** Claims a reward and saves that together with what it grants. Returns an empty list if it can't be claimed. */
export function claimReward(list: RewardList, at: number): FixedGain[] {
  if (list.state(at) !== 'claimable') return [];
  const gifts = list.gifts(at);
  list.markClaimed(at);
  const gains = grant(gifts);
  PlayerInfo.saveUserData('userData');
  return gains;
}

/**
 * Returns a text that changes whenever a row has to be redrawn. Gold rewards grow with the stage, so it includes the
 * gold unit.
 */
export function fingerprint({ size, title, state, progress }: RewardList): string {
  let text = `${getStoreMoneyBaseNum().value} `;
  for (let at = 0; at < size; at++) text += `${title(at)}${state(at)}${progress?.(at)[0] ?? ''} `;
  return text;
}
