import type { Point } from '../../engine/node.ts';
import type { Touch } from '../../engine/touch.ts';
import type { Cell } from '../core/cell.ts';
import type { Input, Spot } from '../core/frame.ts';
import { aimAt, growsOn } from './aim.ts';
import type { MatchField } from './matchField.ts';

/** A touch that moves no farther than this is a tap, not a drag. */
const STILL = 10;

/**
 * Handles touches on the player's own field. They only send inputs: the field changes when the inputs come back in a
 * frame.
 */
export class FieldTouches {
  readonly #field: MatchField;
  readonly #play: (input: Input) => void;
  #finger: number | undefined;
  #drags = false;
  /** Latest position of the drag, if it hasn't been sent yet. */
  #moved: Spot | undefined;

  constructor(field: MatchField, play: (input: Input) => void, runs: () => boolean) {
    this.#field = field;
    this.#play = play;
    const end = (touch: Touch) => this.#end(touch);
    field.touch = {
      start: (touch) => {
        if (this.#finger === undefined && runs()) this.#start(touch);
      },
      move: (touch) => this.#move(touch),
      end,
      cancel: end,
    };
  }

  #spotOf(at: Point): Spot {
    const { x, y } = this.#field.spotOf(at);
    return [x, y];
  }

  #aim(touch: Touch): Spot {
    const held = this.#field.side.grid.held?.cannon;
    const { x, y } = aimAt(this.#field, touch, (cell) => held !== undefined && growsOn(held, cell));
    return [x, y];
  }

  #start(touch: Touch): void {
    const spot = this.#spotOf(touch);
    if (!this.#field.side.grid.at(...spot)?.cannon) return;
    this.#finger = touch.id;
    this.#drags = false;
    this.#play(['touchS', spot]);
  }

  #move(touch: Touch): void {
    if (touch.id !== this.#finger) return;
    this.#drags ||= Math.hypot(touch.x - touch.startX, touch.y - touch.startY) > STILL;
    if (this.#drags) this.#moved = this.#aim(touch);
  }

  #end(touch: Touch): void {
    if (touch.id !== this.#finger) return;
    this.tick();
    this.#finger = undefined;
    this.#play(['touchE', this.#drags ? this.#aim(touch) : this.#spotOf(touch)]);
  }

  /** Called once per tick. Sends only the latest position of a drag. */
  tick(): void {
    if (this.#moved) this.#play(['touchM', this.#moved]);
    this.#moved = undefined;
  }
}

/** Shows the details of a tapped cannon, for fields where nothing can be dragged. */
export function askOnTap(field: MatchField, explain: (cell: Cell) => void): void {
  field.touch = {
    start(touch) {
      const { x, y } = field.spotOf(touch);
      const cell = field.side.grid.at(x, y);
      if (cell?.cannon) explain(cell);
    },
  };
}
