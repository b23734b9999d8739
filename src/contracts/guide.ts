import type { Cell, GridRecord, MapRecord } from '../core/records.ts';
import type { Node } from '../engine/node.ts';

/** What the game teaches, one at a time. */
export type Lesson =
  | 'firstGame'
  | 'formation'
  | 'research'
  | 'rainbow'
  | 'rank'
  | 'doubleDamage'
  | 'doubleSpeed'
  | 'runes'
  | 'challenge'
  | 'trials'
  | 'starRooms'
  | 'match'
  | 'roomHelp';

/** The tutorial. */
export interface GuideApi {
  /** Active while it teaches something or points at something new: what comes by itself waits. */
  readonly node: Node;
  readonly lesson: Lesson | undefined;
  /** The monsters wait until the player has done his part. */
  readonly holdsWave: boolean;
  /** It asks for nothing that the player's own ways could disturb. */
  readonly free: boolean;
  /** Nor anything that comes by itself. */
  readonly aside: boolean;
  /** Ends any other. */
  teach(lesson: Lesson): void;
  /** Shows the way to something new until the player has tapped it; its lesson follows. */
  point(button: Node, lesson?: Lesson): void;
  /** Happens once all that it has just begun to show is learnt, and never if the player leaves before. */
  onLearnt(action: () => void): void;
  /** Every button of the game reports its taps. */
  tapped(button: Node): void;
  /**
   * While a lesson asks for a certain move, a piece goes nowhere else: neither to other cells nor onto other pieces. In
   * the first game nobody leaves the field.
   */
  takes(piece: GridRecord | MapRecord, to: Cell | GridRecord | undefined): boolean;
  /** The player has moved or merged a piece. */
  moved(): void;
}
