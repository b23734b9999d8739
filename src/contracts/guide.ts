import type { Cell, GridRecord, MapRecord } from '../core/records.ts';
import type { Node } from '../engine/node.ts';

/** Lessons of the tutorial. Only one runs at a time. */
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
  /** Active while a lesson runs or something new is pointed at. Popups that open by themselves wait meanwhile. */
  readonly node: Node;
  readonly lesson: Lesson | undefined;
  /** The monsters wait until the player has done what the lesson asks for. */
  readonly holdsWave: boolean;
  /** The player may also touch anything else. */
  readonly free: boolean;
  /** Popups may also open by themselves. */
  readonly aside: boolean;
  /** Starts a lesson, and ends any other. */
  teach(lesson: Lesson): void;
  /** Points at something new until the player taps it, and then starts the lesson that belongs to it. */
  point(button: Node, lesson?: Lesson): void;
  /** Runs an action when everything that was just started is learnt. If the player quits before, it never runs. */
  onLearnt(action: () => void): void;
  /** Every button of the game calls this when it is tapped. */
  tapped(button: Node): void;
  /**
   * Returns whether a piece may be moved there. While a lesson asks for a certain move, no other one is allowed. In the
   * first game, cannons can't leave the field.
   */
  takes(piece: GridRecord | MapRecord, to: Cell | GridRecord | undefined): boolean;
  /** Called when the player has moved or merged a piece. */
  moved(): void;
}
