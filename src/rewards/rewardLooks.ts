import type { Gain } from '../core/gains.ts';
import { lookOf, nameOf } from '../ui/gainLook.ts';
import type { CellContent } from '../ui/itemCell.ts';

/** Converts gains for display. By default, only a single gain is shown with its name. */
export const rewardLooks = (gains: readonly Gain[], named = gains.length === 1): CellContent[] =>
  gains.map((gain) => ({ ...lookOf(gain), ...(named && { name: nameOf(gain) }) }));
