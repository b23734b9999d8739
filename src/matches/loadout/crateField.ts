/*
 * Turns touches on the field and on the source node into changes of a crate plan. Both use the
 * same handlers: the start records which crate is dragged, moves look up the target and preview
 * the road that `planAfterDrop` finds, and the end adopts the new plan or sends the crate back.
 * The plan changes only at the end or through its setter, so a cancelled drag leaves it as it was.
 * `#reset` runs after the closing flight, or earlier if another drag starts first.
 */
import type { Cell } from '../../core/records.ts';
import { sameCell } from '../../core/roads.ts';
import { CELL } from '../../data/fieldSizes.ts';
import { matchGround } from '../../data/matches.ts';
import { eachTick } from '../../engine/component.ts';
import { Node, type Point } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import type { Touch, TouchHandler } from '../../engine/touch.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { GameAudio, Guide } from '../../singletons.ts';
import { cellCentre } from '../../ui/field/ground.ts';
import { SCALE } from '../core/constants.ts';
import { matchCells } from '../ground.ts';
import { RoadField } from '../roadField.ts';
import { type CratePlan, type DropTarget, planAfterDrop } from './crates.ts';

const CRATE = 'match/crate';
const GREEN = 0x00ff00;
const RED = 0xff0000;
/** Distance between the finger and the dragged crate above it. The target is halfway between them. */
const CRATE_ABOVE_FINGER = 46;
const DRAGGED_SCALE = 1.12;
/** Distance from the edge of the field at which a crate is clearly outside. */
const MIN_OUTSIDE = 20;
const FLIGHT_SECONDS = 0.14;

const placeOf = (cell: Cell): Point => cellCentre({ layout: matchGround }, cell);

/**
 * The player's match field with the crates that shape its road. While a crate is dragged, it shows the resulting road.
 */
export class CrateField extends RoadField {
  #plan: CratePlan;
  /** New crates are dragged from here. */
  readonly #source: Node;
  readonly #targetMark = this.floor.add(new Sprite('put', 'put'));
  readonly #crates = this.floor.add(new Node('crates'));
  readonly #draggedCrate = this.floor.add(new Sprite(CRATE, 'figure'));
  #finger: number | undefined;
  /**
   * The plan's own object, not an equal cell: `#showCrates` and `planAfterDrop` leave this crate
   * out by identity. Undefined for a new crate.
   */
  #fromCell: Cell | undefined;
  #target: DropTarget;

  constructor(plan: CratePlan, source: Node) {
    super();
    this.#plan = plan;
    this.#source = source;
    this.width = matchGround.col * CELL * SCALE;
    this.height = matchGround.row * CELL * SCALE;
    this.touch = this.#dragHandlers((touch) => {
      const cell = this.#targetAt(touch);
      return this.#plan.crates.find((crate) => typeof cell === 'object' && sameCell(crate, cell));
    });
    source.add(new Sprite(CRATE));
    source.touch = this.#dragHandlers(() => 'new');
    eachTick(this, () => this.ground.turnPortals());
    this.#reset();
  }

  get plan(): CratePlan {
    return this.#plan;
  }
  set plan(plan: CratePlan) {
    this.#plan = plan;
    this.#reset();
  }

  get isDragging(): boolean {
    return this.#finger !== undefined;
  }

  /** Creates touch handlers for dragging one crate at a time. `find` returns the touched crate. */
  #dragHandlers(find: (touch: Touch) => Cell | 'new' | undefined): TouchHandler {
    return {
      start: (touch) => {
        const found = this.isDragging ? undefined : find(touch);
        if (!found) return false;
        this.#startDrag(touch, found === 'new' ? undefined : found);
        return true;
      },
      move: (touch) => this.#moveDrag(touch),
      end: (touch) => {
        this.#moveDrag(touch);
        this.#endDrag();
      },
      cancel: () => {
        // Without a target `planAfterDrop` returns undefined, so the crate flies back and the old
        // road returns.
        this.#target = undefined;
        this.#endDrag();
      },
    };
  }

  /** Returns where the crate came from, in unscaled grid coordinates. */
  #startPosition(): Point {
    return this.#fromCell ? placeOf(this.#fromCell) : this.floor.fromWorld(this.#source.toWorld());
  }

  #targetAt(world: Point): DropTarget {
    const { x, y } = this.floor.fromWorld(world);
    const { col, row } = matchGround;
    // The floor's origin is the centre of the field and y points up, while rows count down from
    // the top. With 8 columns, a point 1.5 cells left of the centre is in column floor(-1.5 + 4) =
    // 2.
    const square = { x: Math.floor(x / CELL + col / 2), y: Math.floor(row / 2 - y / CELL) };
    const cell = matchCells.find((one) => sameCell(one, square));
    const beyond = Math.max(Math.abs(x) - (col * CELL) / 2, Math.abs(y) - (row * CELL) / 2);
    // Undefined stands for the narrow border just outside the field. A crate dropped there goes
    // back, so a slight miss doesn't remove it.
    return cell ?? (beyond * SCALE > MIN_OUTSIDE ? 'off' : undefined);
  }

  #startDrag(touch: Touch, from: Cell | undefined): void {
    // A crate may still be flying from the last drag. This must come before `#fromCell` is set,
    // because it clears that field.
    this.#reset();
    this.#finger = touch.id;
    this.#fromCell = from;
    this.#target = from;
    const { x, y } = this.#startPosition();
    this.#draggedCrate.place(x, y);
    this.#draggedCrate.active = true;
    tween(this.#draggedCrate).to(0.1, { scale: DRAGGED_SCALE }, 'quadOut').start();
    this.#showCrates();
  }

  #moveDrag({ x, y, startX, startY }: Touch): void {
    // The crate rises above the finger as the finger starts to move.
    const rise = Math.min(CRATE_ABOVE_FINGER, Math.hypot(x - startX, y - startY));
    const position = this.floor.fromWorld({ x, y: y + rise });
    this.#draggedCrate.place(position.x, position.y);
    // Once the finger is 46 or more from its start, the crate is 46 above it and the target 23
    // above it.
    const target = this.#targetAt({ x, y: y + rise / 2 });
    // Cells come from `matchCells`, so the same square gives the same object. The road is searched
    // again only when the target changes.
    if (target === this.#target) return;
    this.#target = target;
    const next = planAfterDrop(this.#plan, this.#fromCell, target);
    this.showRoad((next ?? this.#plan).road);
    this.#draggedCrate.opacity = target === 'off' && this.#fromCell ? 130 : 255;
    // A crate's own cell counts as occupied in `planAfterDrop`, so without this exception it would
    // be marked red.
    this.#targetMark.active = typeof target === 'object' && !(this.#fromCell && sameCell(target, this.#fromCell));
    if (typeof target !== 'object') return;
    const centre = placeOf(target);
    this.#targetMark.place(centre.x, centre.y);
    this.#targetMark.tint = next ? GREEN : RED;
  }

  #endDrag(): void {
    const target = this.#target;
    const next = planAfterDrop(this.#plan, this.#fromCell, target);
    // A crate dropped on a valid cell flies to its centre. A removed one shrinks where it is, and
    // a rejected one returns to its start.
    const goal =
      next && typeof target === 'object' ? placeOf(target) : next ? this.#draggedCrate : this.#startPosition();
    // Cleared before the flight, so the next drag can start without waiting for it. `#fromCell`
    // stays until `#reset`.
    this.#finger = undefined;
    this.#targetMark.active = false;
    if (next) {
      this.#plan = next;
      GameAudio?.playEff('movePut');
      if (target !== 'off') Guide?.tapped(this.#source);
    }
    this.showRoad(this.#plan.road);
    stopTweens(this.#draggedCrate);
    tween(this.#draggedCrate)
      .to(FLIGHT_SECONDS, { x: goal.x, y: goal.y, scale: next && target === 'off' ? 0 : 1 }, 'quadOut')
      .call(() => this.#reset())
      .start();
  }

  /** Ends the current drag or animation and shows the plan. */
  #reset(): void {
    stopTweens(this.#draggedCrate);
    this.#draggedCrate.active = false;
    this.#draggedCrate.opacity = 255;
    this.#draggedCrate.scale = 1;
    this.#targetMark.active = false;
    this.#fromCell = undefined;
    this.showRoad(this.#plan.road);
    this.#showCrates();
  }

  #showCrates(): void {
    const standing = this.#plan.crates.filter((crate) => crate !== this.#fromCell);
    // Sprites are reused and never removed. With five sprites and four standing crates, the fifth
    // is only hidden.
    while (this.#crates.children.length < standing.length) this.#crates.add(new Sprite(CRATE));
    for (const [index, sprite] of this.#crates.children.entries()) {
      const crate = standing[index];
      sprite.active = crate !== undefined;
      if (!crate) continue;
      const { x, y } = placeOf(crate);
      sprite.place(x, y);
    }
  }
}
