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
  | 'starFeatures'
  | 'match'
  | 'featureHelp';

/** The tutorial. */
export interface GuideApi {
  /**
   * Active while a lesson runs or the tutorial points at something new. Popups that open by themselves wait meanwhile.
   */
  readonly node: Node;
  readonly lesson: Lesson | undefined;
  /** The next wave waits until the player has done what the lesson asks for. */
  readonly holdsWave: boolean;
  /** The player may also touch things that the lesson doesn't point at. */
  readonly allowsTouches: boolean;
  /** Popups may open by themselves although the tutorial is active. */
  readonly allowsPopups: boolean;
  /** Starts a lesson, and ends any other. */
  teach(lesson: Lesson): void;
  /** Points at something new until the player taps it, and then starts the lesson that belongs to it. */
  point(button: Node, lesson?: Lesson): void;
  /** Runs an action when all started lessons have ended. If the player leaves the game before, it never runs. */
  onLearnt(action: () => void): void;
  /** Every button of the game calls this when it is tapped. */
  tapped(button: Node): void;
  /**
   * Returns whether the player may move a piece to a place. While a lesson asks for a certain move, no other one is
   * allowed. In the first game, cannons can't leave the field.
   */
  allowsMove(piece: GridRecord | MapRecord, to: Cell | GridRecord | undefined): boolean;
  /** Called when the player has moved or merged a piece. */
  moved(): void;
}
