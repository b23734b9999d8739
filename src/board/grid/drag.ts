import type { MapCell } from '../../battle/core/model.ts';
import type { MapRecord } from '../../core/records.ts';
import type { Node, Point } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import type { Touch, TouchHandler } from '../../engine/touch.ts';
import { boxsMap, GameAudio, Global, game } from '../../singletons.ts';
import { type Board, type Piece, tabOf } from '../rules/board.ts';
import { type DropWorld, type Held, takesHeld, wouldTake } from '../rules/dropping.ts';
import { pieceAt } from '../rules/field.ts';
import type { GridCell } from './gridCell.ts';
import type { GridView } from './gridView.ts';

/**
 * Where the finger is: over a cell of the field, over the grid (with or without a cell), or over the slot of the forge.
 */
export type Spot =
  { on: 'map'; cell: MapCell } | { on: 'grid'; cell: GridCell | undefined } | { on: 'forge'; cell?: undefined };

/** A dragged piece, its picture, and the cell that it was taken from. */
export type Hand = { held: Held; figure: Node } & ({ from: 'map'; cell: MapCell } | { from: 'grid'; cell: GridCell });

/** What `Drag` needs from its owner: the lists, and callbacks for taps and drops. */
export interface DragEnds {
  board(): Board;
  readonly world: DropWorld;
  tapped(piece: Piece): void;
  dropped(hand: Hand, spot: Spot | undefined): void;
}

/** Distance of a dragged piece above the finger, so that the finger doesn't hide it. */
const FLOAT = 46;
const RISE_TICKS = 6;
/** Scale of a dragged piece, compared with the pieces around it. */
const LARGER = 1.15;
const GRID_SIZE = 0.78;
/** A touch that moves less than this is a tap. */
const TAP = 12;
/** Number of ticks that a piece has to be held over an arrow to turn the page. */
const TURN_AFTER = 30;

function pieceOn(board: Board, spot: Spot | undefined): Piece | undefined {
  if (spot?.on !== 'map') return spot?.cell?.piece;
  const record = pieceAt(board.map, spot.cell);
  return record && { type: record.type, record };
}

/** Lets a dragged piece fly back to its cell. */
export function takeBack(hand: Hand): void {
  if (hand.from === 'map') boxsMap.figerReturn(hand.cell);
  else hand.cell.flyHome();
}

/** Handles touches on pieces of the grid and the field, which the player can tap or drag. */
export class Drag implements TouchHandler {
  hand: Hand | undefined;
  readonly #grid: GridView;
  readonly #layer: Node;
  readonly #ends: DragEnds;
  readonly #shadow = new Sprite('fx/shadow');
  #touch: Pick<Touch, 'id' | 'x' | 'y'> = { id: -1, x: 0, y: 0 };
  #from: Point = { x: 0, y: 0 };
  #rise = 0;
  /** The finger has moved, so this is a drag and not a tap. */
  #carried = false;
  #spot: Spot | undefined;
  #waited = 0;

  /** `layer` is above the page. */
  constructor(grid: GridView, layer: Node, ends: DragEnds) {
    this.#grid = grid;
    this.#layer = layer;
    this.#ends = ends;
  }

  #spotAt(at: Point): Spot | undefined {
    const { forge } = game;
    if (forge?.isOver(at)) return { on: 'forge' };
    // The forge covers the field.
    const cell = forge ? undefined : boxsMap.getBoxByPos(at, true);
    if (cell) return { on: 'map', cell };
    return this.#grid.isBelow(at) ? { on: 'grid', cell: this.#grid.cellAt(at) } : undefined;
  }

  pieceAt(at: Point): Piece | undefined {
    return pieceOn(this.#ends.board(), this.#spotAt(at));
  }

  start(touch: Touch): boolean {
    if (this.#check() || this.#grid.turning || game.forge?.busy) return false;
    game.hidePaoDetails();
    const spot = this.#spotAt(touch);
    const piece = pieceOn(this.#ends.board(), spot);
    if (!spot?.cell || !piece) return false;
    // While a special fight runs, nothing can be moved.
    if (Global.tiaozhanStart || game.sltStart) {
      this.#ends.tapped(piece);
      return false;
    }
    this.#shadow.opacity = 0;
    this.#layer.add(this.#shadow);
    this.hand = this.#lift(spot, piece);
    const { x, y } = this.hand.figure;
    this.#from = { x, y };
    this.#touch = touch;
    this.#rise = 0;
    this.#carried = false;
    this.#grid.held = true;
    return true;
  }

  #lift(spot: Spot, piece: Piece): Hand {
    if (spot.on === 'map') {
      const held: Held = { from: 'map', type: piece.type, record: piece.record as MapRecord };
      return { held, from: 'map', cell: spot.cell, figure: boxsMap.figerMove(spot.cell, this.#layer) };
    }
    const cell = spot.cell!;
    return { held: { from: 'grid', ...piece }, from: 'grid', cell, figure: cell.lift(this.#layer) };
  }

  move(touch: Touch): void {
    if (touch.id !== this.#touch.id) return;
    const hand = this.#check();
    if (!hand) return;
    if (!this.#carried) {
      if (Math.hypot(touch.x - touch.startX, touch.y - touch.startY) < TAP) return;
      this.#carried = true;
      GameAudio?.playEff('lift');
      this.mark();
    }
    this.#follow(hand);
    this.#hover(hand, this.#aim(hand));
  }

  end(touch: Touch): void {
    if (touch.id !== this.#touch.id) return;
    const hand = this.#check();
    if (!hand) return;
    if (this.#carried) {
      const spot = this.#aim(hand);
      this.#letGo(hand);
      this.#ends.dropped(hand, spot);
    } else {
      this.stop();
      this.#ends.tapped(hand.held);
    }
  }

  cancel(touch: Touch): void {
    if (touch.id === this.#touch.id) this.stop();
  }

  /** Ends a drag: the piece flies back. */
  stop(): void {
    const hand = this.#check();
    if (!hand) return;
    this.#letGo(hand);
    takeBack(hand);
  }

  /** Returns the dragged piece. Ends the drag if the piece was sold or moved by something else. */
  #check(): Hand | undefined {
    const { hand } = this;
    if (!hand) return undefined;
    const { held, cell } = hand;
    const there = hand.from === 'map' ? hand.cell.moving : this.#grid.cellOf(held.record) === cell;
    if (!there) this.#letGo(hand);
    return this.hand;
  }

  #letGo(hand: Hand): void {
    this.#hover(hand, undefined);
    this.hand = undefined;
    this.#shadow.remove();
    for (const cell of this.#grid.cells) cell.mark('normal');
    boxsMap.clsCanOrNotCompose();
    this.#grid.inviting = false;
    this.#grid.held = false;
  }

  /** Highlights where the dragged piece can go. Has to be called again after each change of the grid. */
  mark(): void {
    const hand = this.#check();
    if (!hand || !this.#carried || game.forge) return;
    const board = this.#ends.board();
    const { held } = hand;
    for (const cell of this.#grid.cells) {
      if (cell !== hand.cell) cell.mark(takesHeld(board, cell.piece, held) ? 'lit' : 'dark');
    }
    this.#grid.inviting = held.from === 'map' && tabOf(held) === board.tab;
    boxsMap.setCantCompose({ type: held.type, ...held.record }, (cell) => {
      const { type, lv, d } = cell;
      if (type === -1) return wouldTake(board, held, cell, this.#ends.world);
      return takesHeld(board, { type, record: { lv, d } }, held);
    });
  }

  /**
   * Returns the spot that the player means: the one halfway between finger and picture, unless one of the two is over a
   * piece that can merge with the dragged one.
   */
  #aim({ held }: Hand): Spot | undefined {
    const { x, y } = this.#touch;
    const board = this.#ends.board();
    const spots = [FLOAT / 2, FLOAT, 0].map((above) => this.#spotAt({ x, y: y + above }));
    const merges = (spot: Spot | undefined) => {
      const piece = pieceOn(board, spot);
      return piece !== undefined && piece.record !== held.record && takesHeld(board, piece, held);
    };
    return spots.find(merges) ?? spots[0];
  }

  #hover({ held, cell: own }: Hand, spot: Spot | undefined): void {
    game.forge?.invite(spot?.on === 'forge');
    const { cell } = spot ?? {};
    if (cell === this.#spot?.cell) return;
    if (this.#spot?.on === 'grid') this.#spot.cell?.invite(false);
    this.#spot = spot;
    if (spot?.on === 'map') {
      if (cell === own) boxsMap.hideCanPut();
      else boxsMap.showCanPut(spot.cell, wouldTake(this.#ends.board(), held, spot.cell, this.#ends.world));
      boxsMap.showRange({ type: held.type, ...held.record }, boxsMap.getPosByColRow(spot.cell.x, spot.cell.y));
      return;
    }
    boxsMap.hideCanPut();
    boxsMap.hideRange();
    if (spot?.on === 'grid' && spot.cell && takesHeld(this.#ends.board(), spot.cell.piece, held))
      spot.cell.invite(true);
  }

  /** Moves the picture with the finger. Also called for touch events, so that it doesn't wait for the next tick. */
  #follow({ figure }: Hand): void {
    const finger = this.#layer.fromWorld(this.#touch);
    const share = Math.min(1, this.#rise / RISE_TICKS);
    const from = this.#from;
    figure.place(from.x + (finger.x - from.x) * share, from.y + (finger.y + FLOAT - from.y) * share);
    this.#shadow.place(figure.x, figure.y - 62 * figure.scale);
  }

  /** Called once per tick. */
  step(): void {
    const hand = this.#check();
    if (!hand) return;
    this.#rise++;
    const { figure } = hand;
    // Pieces from the field keep their size, because they may have to return there.
    if (hand.from === 'grid') figure.scale += (LARGER * this.#sizeHere() - figure.scale) * 0.3;
    this.#shadow.opacity = Math.min(255, 50 * this.#rise);
    this.#shadow.scale = 1.2 * figure.scale;
    this.#follow(hand);
    if (!this.#carried) return;
    this.#waitToTurn();
  }

  /** Returns the scale of the pieces around the finger. On the field it depends on the size of the cells. */
  #sizeHere(): number {
    if (this.#spot?.on !== 'map') return GRID_SIZE;
    return (boxsMap.getPosByColRow(1, 0).x - boxsMap.getPosByColRow(0, 0).x) / boxsMap.WIDTH;
  }

  #waitToTurn(): void {
    const arrow = this.#grid.arrowAt(this.#touch);
    this.#waited = arrow ? this.#waited + 1 : 0;
    if (this.#waited === TURN_AFTER) this.#grid.turn(this.#grid.page + arrow);
  }
}
