import type { Point } from '../../engine/node.ts';
import type { Touch } from '../../engine/touch.ts';
import type { Cell } from '../core/cell.ts';
import type { Input, Spot } from '../core/frame.ts';
import { aimAt, improves } from './aim.ts';
import type { MatchField } from './matchField.ts';

/** A touch that moves no farther than this is a tap, not a drag. */
const TAP_DISTANCE = 10;

/**
 * Handles touches on the player's own field. They only send inputs: the field changes when the inputs come back in a
 * frame.
 */
export class FieldTouches {
  readonly #field: MatchField;
  readonly #send: (input: Input) => void;
  #finger: number | undefined;
  #isDrag = false;
  /** Latest position of the drag, if it hasn't been sent yet. */
  #unsentPosition: Spot | undefined;

  constructor(field: MatchField, send: (input: Input) => void, isEnabled: () => boolean) {
    this.#field = field;
    this.#send = send;
    const end = (touch: Touch) => this.#end(touch);
    field.touch = {
      start: (touch) => {
        if (this.#finger === undefined && isEnabled()) this.#start(touch);
      },
      move: (touch) => this.#move(touch),
      end,
      cancel: end,
    };
  }

  #spotOf(position: Point): Spot {
    const { x, y } = this.#field.toField(position);
    return [x, y];
  }

  #aim(touch: Touch): Spot {
    const held = this.#field.side.grid.heldCell?.cannon;
    const { x, y } = aimAt(this.#field, touch, (cell) => held !== undefined && improves(held, cell));
    return [x, y];
  }

  #start(touch: Touch): void {
    const spot = this.#spotOf(touch);
    if (!this.#field.side.grid.cellAt(...spot)?.cannon) return;
    this.#finger = touch.id;
    this.#isDrag = false;
    this.#send(['touchS', spot]);
  }

  #move(touch: Touch): void {
    if (touch.id !== this.#finger) return;
    this.#isDrag ||= Math.hypot(touch.x - touch.startX, touch.y - touch.startY) > TAP_DISTANCE;
    if (this.#isDrag) this.#unsentPosition = this.#aim(touch);
  }

  #end(touch: Touch): void {
    if (touch.id !== this.#finger) return;
    this.tick();
    this.#finger = undefined;
    this.#send(['touchE', this.#isDrag ? this.#aim(touch) : this.#spotOf(touch)]);
  }

  /** Called once per tick. Sends only the latest position of a drag. */
  tick(): void {
    if (this.#unsentPosition) this.#send(['touchM', this.#unsentPosition]);
    this.#unsentPosition = undefined;
  }
}

/** Shows the details of a tapped cannon, for fields where nothing can be dragged. */
export function showDetailsOnTap(field: MatchField, showDetails: (cell: Cell) => void): void {
  field.touch = {
    start(touch) {
      const { x, y } = field.toField(touch);
      const cell = field.side.grid.cellAt(x, y);
      if (cell?.cannon) showDetails(cell);
    },
  };
}
