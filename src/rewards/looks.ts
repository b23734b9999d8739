import type { Gain } from '../core/gains.ts';
import { lookOf, nameOf } from '../ui/gainLook.ts';
import type { Reward } from '../ui/itemCell.ts';

/** How a list of gains is shown: what comes alone is named. */
export const looksOf = (gains: readonly Gain[], named = gains.length === 1): Reward[] =>
  gains.map((gain) => ({ ...lookOf(gain), ...(named && { name: nameOf(gain) }) }));
