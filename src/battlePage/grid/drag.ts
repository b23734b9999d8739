import type { MapCell } from '../../battle/core/model.ts';
import type { MapRecord } from '../../core/records.ts';
import type { Node, Point } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import type { Touch, TouchHandler } from '../../engine/touch.ts';
import { boxsMap, GameAudio, Global, game } from '../../singletons.ts';
import { type Board, type Piece, tabOf } from '../rules/board.ts';
import { acceptsDrop, acceptsMerge, type DropContext, type Held } from '../rules/dropping.ts';
import { pieceAt } from '../rules/field.ts';
import { GRID_PICTURE_SCALE, type GridCell } from './gridCell.ts';
import type { GridView } from './gridView.ts';

/**
 * Where the finger is: over a cell of the field, over the grid (with or without a cell), or over the slot of the forge.
 */
export type Spot =
  { on: 'map'; cell: MapCell } | { on: 'grid'; cell: GridCell | undefined } | { on: 'forge'; cell?: undefined };

/** A dragged piece, its picture, and the cell that it was taken from. */
export type DraggedPiece = { held: Held; figure: Node } & (
  | { from: 'map'; cell: MapCell }
  | { from: 'grid'; cell: GridCell }
);

/** What `Drag` needs from its owner: the lists, and callbacks for taps and drops. */
export interface DragOwner {
  board(): Board;
  readonly context: DropContext;
  tapped(piece: Piece): void;
  dropped(dragged: DraggedPiece, spot: Spot | undefined): void;
}

/** Distance of a dragged piece above the finger, so that the finger doesn't hide it. */
const FINGER_OFFSET = 46;
/** Number of ticks in which a lifted piece moves to its place above the finger. */
const RISE_TICKS = 6;
/** Scale of a dragged piece, compared with the pieces around it. */
const DRAG_SCALE = 1.15;
/** A touch that moves less than this is a tap. */
const TAP_DISTANCE = 12;
/** Number of ticks that a piece has to be held over an arrow to turn the page. */
const PAGE_TURN_TICKS = 30;

function pieceOn(board: Board, spot: Spot | undefined): Piece | undefined {
  if (spot?.on !== 'map') return spot?.cell?.piece;
  const record = pieceAt(board.map, spot.cell);
  return record && { type: record.type, record };
}

/** Lets a dragged piece fly back to its cell. */
export function flyBack(dragged: DraggedPiece): void {
  if (dragged.from === 'map') boxsMap.figerReturn(dragged.cell);
  else dragged.cell.flyHome();
}

/** Handles touches on pieces of the grid and the field, which the player can tap or drag. */
export class Drag implements TouchHandler {
  dragged: DraggedPiece | undefined;
  readonly #grid: GridView;
  readonly #layer: Node;
  readonly #owner: DragOwner;
  readonly #shadow = new Sprite('fx/shadow');
  #touch: Pick<Touch, 'id' | 'x' | 'y'> = { id: -1, x: 0, y: 0 };
  /** Position of the picture when it was lifted. */
  #from: Point = { x: 0, y: 0 };
  /** Ticks since the piece was lifted. */
  #age = 0;
  /** The finger has moved, so this is a drag and not a tap. */
  #hasMoved = false;
  #spot: Spot | undefined;
  /** Ticks that the piece has been held over an arrow. */
  #arrowTicks = 0;

  /** `layer` is above the page. */
  constructor(grid: GridView, layer: Node, owner: DragOwner) {
    this.#grid = grid;
    this.#layer = layer;
    this.#owner = owner;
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
    return pieceOn(this.#owner.board(), this.#spotAt(at));
  }

  start(touch: Touch): boolean {
    if (this.#currentPiece() || this.#grid.turning || game.forge?.busy) return false;
    game.hidePaoDetails();
    const spot = this.#spotAt(touch);
    const piece = pieceOn(this.#owner.board(), spot);
    if (!spot?.cell || !piece) return false;
    // While a special fight runs, nothing can be moved.
    if (Global.tiaozhanStart || game.sltStart) {
      this.#owner.tapped(piece);
      return false;
    }
    this.#shadow.opacity = 0;
    this.#layer.add(this.#shadow);
    this.dragged = this.#lift(spot, piece);
    const { x, y } = this.dragged.figure;
    this.#from = { x, y };
    this.#touch = touch;
    this.#age = 0;
    this.#hasMoved = false;
    this.#grid.dragging = true;
    return true;
  }

  #lift(spot: Spot, piece: Piece): DraggedPiece {
    if (spot.on === 'map') {
      const held: Held = { from: 'map', type: piece.type, record: piece.record as MapRecord };
      return { held, from: 'map', cell: spot.cell, figure: boxsMap.figerMove(spot.cell, this.#layer) };
    }
    const cell = spot.cell!;
    return { held: { from: 'grid', ...piece }, from: 'grid', cell, figure: cell.lift(this.#layer) };
  }

  move(touch: Touch): void {
    if (touch.id !== this.#touch.id) return;
    const dragged = this.#currentPiece();
    if (!dragged) return;
    if (!this.#hasMoved) {
      if (Math.hypot(touch.x - touch.startX, touch.y - touch.startY) < TAP_DISTANCE) return;
      this.#hasMoved = true;
      GameAudio?.playEff('lift');
      this.mark();
    }
    this.#follow(dragged);
    this.#hover(dragged, this.#targetSpot(dragged));
  }

  end(touch: Touch): void {
    if (touch.id !== this.#touch.id) return;
    const dragged = this.#currentPiece();
    if (!dragged) return;
    if (this.#hasMoved) {
      const spot = this.#targetSpot(dragged);
      this.#release(dragged);
      this.#owner.dropped(dragged, spot);
    } else {
      this.stop();
      this.#owner.tapped(dragged.held);
    }
  }

  cancel(touch: Touch): void {
    if (touch.id === this.#touch.id) this.stop();
  }

  /** Ends a drag: the piece flies back. */
  stop(): void {
    const dragged = this.#currentPiece();
    if (!dragged) return;
    this.#release(dragged);
    flyBack(dragged);
  }

  /** Returns the dragged piece. Ends the drag if the piece was sold or moved by something else. */
  #currentPiece(): DraggedPiece | undefined {
    const { dragged } = this;
    if (!dragged) return undefined;
    const { held, cell } = dragged;
    const exists = dragged.from === 'map' ? dragged.cell.moving : this.#grid.cellOf(held.record) === cell;
    if (!exists) this.#release(dragged);
    return this.dragged;
  }

  #release(dragged: DraggedPiece): void {
    this.#hover(dragged, undefined);
    this.dragged = undefined;
    this.#shadow.remove();
    for (const cell of this.#grid.cells) cell.mark('normal');
    boxsMap.clsCanOrNotCompose();
    this.#grid.highlightsFreeSlot = false;
    this.#grid.dragging = false;
  }

  /** Highlights where the dragged piece can go. Has to be called again after each change of the grid. */
  mark(): void {
    const dragged = this.#currentPiece();
    if (!dragged || !this.#hasMoved || game.forge) return;
    const board = this.#owner.board();
    const { held } = dragged;
    for (const cell of this.#grid.cells) {
      if (cell !== dragged.cell) cell.mark(acceptsMerge(board, cell.piece, held) ? 'lit' : 'dark');
    }
    this.#grid.highlightsFreeSlot = held.from === 'map' && tabOf(held) === board.tab;
    boxsMap.setCantCompose({ type: held.type, ...held.record }, (cell) => {
      const { type, lv, d } = cell;
      if (type === -1) return acceptsDrop(board, held, cell, this.#owner.context);
      return acceptsMerge(board, { type, record: { lv, d } }, held);
    });
  }

  /**
   * Returns the spot that the player means: the one halfway between finger and picture, unless one of the two is over a
   * piece that can merge with the dragged one.
   */
  #targetSpot({ held }: DraggedPiece): Spot | undefined {
    const { x, y } = this.#touch;
    const board = this.#owner.board();
    const spots = [FINGER_OFFSET / 2, FINGER_OFFSET, 0].map((above) => this.#spotAt({ x, y: y + above }));
    const merges = (spot: Spot | undefined) => {
      const piece = pieceOn(board, spot);
      return piece !== undefined && piece.record !== held.record && acceptsMerge(board, piece, held);
    };
    return spots.find(merges) ?? spots[0];
  }

  /** Updates the highlights when the dragged piece moves over another cell. */
  #hover({ held, cell: origin }: DraggedPiece, spot: Spot | undefined): void {
    game.forge?.highlight(spot?.on === 'forge');
    const { cell } = spot ?? {};
    if (cell === this.#spot?.cell) return;
    if (this.#spot?.on === 'grid') this.#spot.cell?.enlarge(false);
    this.#spot = spot;
    if (spot?.on === 'map') {
      if (cell === origin) boxsMap.hideCanPut();
      else boxsMap.showCanPut(spot.cell, acceptsDrop(this.#owner.board(), held, spot.cell, this.#owner.context));
      boxsMap.showRange({ type: held.type, ...held.record }, boxsMap.getPosByColRow(spot.cell.x, spot.cell.y));
      return;
    }
    boxsMap.hideCanPut();
    boxsMap.hideRange();
    if (spot?.on === 'grid' && spot.cell && acceptsMerge(this.#owner.board(), spot.cell.piece, held))
      spot.cell.enlarge(true);
  }

  /** Moves the picture with the finger. Also called for touch events, so that it doesn't wait for the next tick. */
  #follow({ figure }: DraggedPiece): void {
    const finger = this.#layer.fromWorld(this.#touch);
    const share = Math.min(1, this.#age / RISE_TICKS);
    const from = this.#from;
    figure.place(from.x + (finger.x - from.x) * share, from.y + (finger.y + FINGER_OFFSET - from.y) * share);
    this.#shadow.place(figure.x, figure.y - 62 * figure.scale);
  }

  /** Called once per tick. */
  step(): void {
    const dragged = this.#currentPiece();
    if (!dragged) return;
    this.#age++;
    const { figure } = dragged;
    // Pieces from the field keep their size, because they may have to return there.
    if (dragged.from === 'grid') figure.scale += (DRAG_SCALE * this.#scaleAtFinger() - figure.scale) * 0.3;
    this.#shadow.opacity = Math.min(255, 50 * this.#age);
    this.#shadow.scale = 1.2 * figure.scale;
    this.#follow(dragged);
    if (!this.#hasMoved) return;
    this.#turnPageAtArrow();
  }

  /** Returns the scale of the pieces around the finger. On the field it depends on the size of the cells. */
  #scaleAtFinger(): number {
    if (this.#spot?.on !== 'map') return GRID_PICTURE_SCALE;
    return (boxsMap.getPosByColRow(1, 0).x - boxsMap.getPosByColRow(0, 0).x) / boxsMap.WIDTH;
  }

  #turnPageAtArrow(): void {
    const arrow = this.#grid.arrowAt(this.#touch);
    this.#arrowTicks = arrow ? this.#arrowTicks + 1 : 0;
    if (this.#arrowTicks === PAGE_TURN_TICKS) this.#grid.turn(this.#grid.page + arrow);
  }
}
