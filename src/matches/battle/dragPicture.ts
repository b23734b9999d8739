import { Node, type Point } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { CELL_SIZE, type Cell } from '../core/cell.ts';
import { aimAt, PICTURE_ABOVE_FINGER } from './aim.ts';
import { type Draggable, overlaps } from './draggables.ts';
import type { MatchField } from './matchField.ts';

/** Ticks in which the picture moves from the button to the finger. */
const RISE_TICKS = 6;
/** Opacity of a button while the player drags something off it. */
const BUTTON_OPACITY = 90;
const GOOD = 0xffffff;
const BAD = 0xff4d55;
/** Minimum width of the picture in screen units. */
const MIN_SIZE = 60;

/** Target of a drag: position on the field, cell there if the content needs one, and whether it can be dropped. */
interface Aim {
  spot: Point;
  cell: Cell | undefined;
  isAllowed: boolean;
}

/** The picture that a player drags off a button. It snaps to cells that accept it. */
export class DragPicture extends Node {
  /** What is being dragged. Undefined if nothing is. */
  content: Draggable | undefined;
  readonly #circle = this.add(new Sprite('range'));
  readonly #picture = this.add(new Sprite());
  #field!: MatchField;
  /** Scale at which the field is displayed. */
  #fieldScale = 1;
  /** The button that it was dragged off. */
  #button!: Node;
  #home: Point = { x: 0, y: 0 };
  #rise = 0;

  constructor() {
    super('dragPicture');
    this.active = false;
  }

  start(content: Draggable, field: MatchField, button: Node): void {
    const layer = this.parent!;
    stopTweens(this);
    this.content = content;
    this.#field = field;
    this.#fieldScale = layer.fromWorld(field.toWorld({ x: 1, y: 0 })).x - layer.fromWorld(field.toWorld()).x;
    this.#button = button;
    this.#home = layer.fromWorld(button.toWorld());
    tween(button).to(0.2, { opacity: BUTTON_OPACITY }).start();
    this.#rise = 0;
    this.place(this.#home.x, this.#home.y);
    this.opacity = 255;
    this.scale = 0.7;
    tween<Node>(this).to(0.12, { scale: 1 }, 'backOut').start();
    this.active = true;

    const { range = 0 } = content;
    this.#circle.active = range > 0;
    this.#circle.width = range * this.#fieldScale;
    this.#circle.height = range * this.#fieldScale;
    const picture = this.#picture;
    picture.picture = content.picture;
    picture.scale = Math.max(MIN_SIZE, (range ? 0.6 : 0.92) * CELL_SIZE * this.#fieldScale) / (picture.width || 1);
  }

  #aim(finger: Point): Aim {
    const { refusalAt, range = 0 } = this.content!;
    if (!refusalAt) {
      // This skill isn't bound to a cell. The circle shows where it works.
      const spot = this.#field.toField({ x: finger.x, y: finger.y + PICTURE_ABOVE_FINGER });
      return { spot, cell: undefined, isAllowed: overlaps(spot, range, this.#fieldScale) };
    }
    const spot = aimAt(this.#field, finger, (cell) => !refusalAt(cell));
    const cell = this.#field.side.grid.cellAt(spot.x, spot.y);
    return { spot, cell, isAllowed: !refusalAt(cell) };
  }

  /** Called once per tick with the position of the finger. */
  follow(finger: Point): void {
    const { cell, isAllowed } = this.#aim(finger);
    const layer = this.parent!;
    const share = Math.min(1, ++this.#rise / RISE_TICKS);
    let { x, y } = layer.fromWorld(finger);
    y += PICTURE_ABOVE_FINGER;
    if (cell && isAllowed) ({ x, y } = layer.fromWorld(this.#field.toWorld({ x: cell.px, y: cell.py })));
    if (share < 1) this.place(this.#home.x + (x - this.#home.x) * share, this.#home.y + (y - this.#home.y) * share);
    else this.place(this.x + (x - this.x) * 0.6, this.y + (y - this.y) * 0.6);
    this.#circle.tint = isAllowed ? GOOD : BAD;
    this.#picture.look = isAllowed || !this.#circle.active ? 'normal' : 'dark';
    this.#field.showTarget(cell, isAllowed);
  }

  /** Drops the content, or returns it to its button if it isn't allowed there. Returns the target in both cases. */
  drop(finger: Point): Aim {
    const aim = this.#aim(finger);
    if (aim.isAllowed) this.#end(0.12, { scale: this.#circle.active ? 1.15 : 0.8, opacity: 0 });
    else this.returnToButton();
    return aim;
  }

  returnToButton(): void {
    this.#end(0.2, { ...this.#home, scale: 0.7, opacity: 0 });
  }

  #end(seconds: number, goal: { scale: number; opacity: number }): void {
    this.#field.showTarget(undefined, false);
    this.content = undefined;
    stopTweens(this.#button);
    this.#button.opacity = 255;
    stopTweens(this);
    tween<Node>(this).to(seconds, goal, 'quadOut').set({ active: false }).start();
  }
}
