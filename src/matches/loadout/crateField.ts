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
import { cellPlace } from '../../ui/field/ground.ts';
import { SCALE } from '../core/constants.ts';
import { matchCells } from '../ground.ts';
import { RoadField } from '../roadField.ts';
import { drop, type Landing, type Plan } from './crates.ts';

const CRATE = 'match/crate';
const GREEN = 0x00ff00;
const RED = 0xff0000;
/** Distance between the finger and the dragged crate above it. The target is halfway between them. */
const FLOAT = 46;
const LIFTED = 1.12;
/** Distance from the edge of the field at which a crate is clearly outside. */
const RIM = 20;
const FLIGHT = 0.14;

const placeOf = (cell: Cell): Point => cellPlace({ layout: matchGround }, cell);

/**
 * The player's match field with the crates that shape its road. While a crate is dragged, it shows the resulting road.
 */
export class CrateField extends RoadField {
  #plan: Plan;
  /** New crates are dragged from here. */
  readonly #source: Node;
  readonly #put = this.floor.add(new Sprite('put', 'put'));
  readonly #crates = this.floor.add(new Node('crates'));
  readonly #figure = this.floor.add(new Sprite(CRATE, 'figure'));
  #finger: number | undefined;
  #from: Cell | undefined;
  #landing: Landing;

  constructor(plan: Plan, source: Node) {
    super();
    this.#plan = plan;
    this.#source = source;
    this.width = matchGround.col * CELL * SCALE;
    this.height = matchGround.row * CELL * SCALE;
    this.touch = this.#touches((touch) => {
      const cell = this.#landingAt(touch);
      return this.#plan.crates.find((crate) => typeof cell === 'object' && sameCell(crate, cell));
    });
    source.add(new Sprite(CRATE));
    source.touch = this.#touches(() => 'fresh');
    eachTick(this, () => this.ground.turnPortals());
    this.#rest();
  }

  get plan(): Plan {
    return this.#plan;
  }
  set plan(plan: Plan) {
    this.#plan = plan;
    this.#rest();
  }

  get busy(): boolean {
    return this.#finger !== undefined;
  }

  /** Creates touch handlers for dragging one crate at a time. `find` returns the touched crate. */
  #touches(find: (touch: Touch) => Cell | 'fresh' | undefined): TouchHandler {
    return {
      start: (touch) => {
        const found = this.busy ? undefined : find(touch);
        if (!found) return false;
        this.#lift(touch, found === 'fresh' ? undefined : found);
        return true;
      },
      move: (touch) => this.#carry(touch),
      end: (touch) => {
        this.#carry(touch);
        this.#letGo();
      },
      cancel: () => {
        this.#landing = undefined;
        this.#letGo();
      },
    };
  }

  /** Returns where the crate came from, in unscaled grid coordinates. */
  #home(): Point {
    return this.#from ? placeOf(this.#from) : this.floor.fromWorld(this.#source.toWorld());
  }

  #landingAt(world: Point): Landing {
    const { x, y } = this.floor.fromWorld(world);
    const { col, row } = matchGround;
    const at = { x: Math.floor(x / CELL + col / 2), y: Math.floor(row / 2 - y / CELL) };
    const cell = matchCells.find((one) => sameCell(one, at));
    const beyond = Math.max(Math.abs(x) - (col * CELL) / 2, Math.abs(y) - (row * CELL) / 2);
    return cell ?? (beyond * SCALE > RIM ? 'off' : undefined);
  }

  #lift(touch: Touch, from: Cell | undefined): void {
    this.#rest();
    this.#finger = touch.id;
    this.#from = from;
    this.#landing = from;
    const { x, y } = this.#home();
    this.#figure.place(x, y);
    this.#figure.active = true;
    tween(this.#figure).to(0.1, { scale: LIFTED }, 'quadOut').start();
    this.#showCrates();
  }

  #carry({ x, y, startX, startY }: Touch): void {
    // The crate rises above the finger as the finger starts to move.
    const rise = Math.min(FLOAT, Math.hypot(x - startX, y - startY));
    const at = this.floor.fromWorld({ x, y: y + rise });
    this.#figure.place(at.x, at.y);
    const landing = this.#landingAt({ x, y: y + rise / 2 });
    if (landing === this.#landing) return;
    this.#landing = landing;
    const next = drop(this.#plan, this.#from, landing);
    this.show((next ?? this.#plan).road);
    this.#figure.opacity = landing === 'off' && this.#from ? 130 : 255;
    this.#put.active = typeof landing === 'object' && !(this.#from && sameCell(landing, this.#from));
    if (typeof landing !== 'object') return;
    const { x: left, y: up } = placeOf(landing);
    this.#put.place(left, up);
    this.#put.tint = next ? GREEN : RED;
  }

  #letGo(): void {
    const landing = this.#landing;
    const next = drop(this.#plan, this.#from, landing);
    const goal = next && typeof landing === 'object' ? placeOf(landing) : next ? this.#figure : this.#home();
    this.#finger = undefined;
    this.#put.active = false;
    if (next) {
      this.#plan = next;
      GameAudio?.playEff('movePut');
      if (landing !== 'off') Guide?.tapped(this.#source);
    }
    this.show(this.#plan.road);
    stopTweens(this.#figure);
    tween(this.#figure)
      .to(FLIGHT, { x: goal.x, y: goal.y, scale: next && landing === 'off' ? 0 : 1 }, 'quadOut')
      .call(() => this.#rest())
      .start();
  }

  /** Ends the current drag or animation and shows the plan. */
  #rest(): void {
    stopTweens(this.#figure);
    this.#figure.active = false;
    this.#figure.opacity = 255;
    this.#figure.scale = 1;
    this.#put.active = false;
    this.#from = undefined;
    this.show(this.#plan.road);
    this.#showCrates();
  }

  #showCrates(): void {
    const standing = this.#plan.crates.filter((crate) => crate !== this.#from);
    while (this.#crates.children.length < standing.length) this.#crates.add(new Sprite(CRATE));
    for (const [at, sprite] of this.#crates.children.entries()) {
      const crate = standing[at];
      sprite.active = crate !== undefined;
      if (!crate) continue;
      const { x, y } = placeOf(crate);
      sprite.place(x, y);
    }
  }
}
