import type { MatchEvents } from '../core/events.ts';
import type { Input, PlayerNumber } from '../core/frame.ts';
import type { Match } from '../core/match.ts';
import type { BattleParts } from './battleLayout.ts';
import type { MatchField } from './matchField.ts';

/** Both players' fields, in the order of their sides. */
export type Fields = readonly [MatchField, MatchField];

/** All that is touched beside the fields: skills, technologies and the cannons for sale; the opponent's can be read. */
export class Controls implements Pick<MatchEvents, 'used' | 'silenced' | 'raised' | 'bought' | 'tapped'> {
  /** A match that is only watched hears nothing. */
  constructor(_parts: BattleParts, _match: Match, _me: PlayerNumber, _fields: Fields, _play?: (input: Input) => void) {}

  /** Once a tick, after the match has stepped. */
  tick(): void {}

  used(): void {}
  silenced(): void {}
  raised(): void {}
  bought(): void {}
  tapped(): void {}
}
