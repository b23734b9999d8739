import { Node, type Point } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { tween } from '../engine/tween.ts';
import { CellPieceView } from '../ui/field/cellPieceView.ts';
import { cellCentre, Ground } from '../ui/field/ground.ts';
import { ShotLayer } from '../ui/field/shotLayer.ts';
import { PlaceLights } from '../ui/placeLight.ts';
import { shakeField } from '../ui/shakeField.ts';
import { CELL } from './core/constants.ts';
import type { Field, MapCell } from './core/model.ts';
import { Gate } from './gate.ts';

const GREEN = 0x00ff00;
const RED = 0xff0000;
/** Smallest scale of the badges with stars and levels on the screen. */
const MIN_BADGE_SCALE = 0.8;

/** Returns the scale of the badges on a field. They are enlarged on small fields, so that they stay readable. */
export const badgeScale = ({ scale }: Pick<Field, 'scale'>): number => Math.max(1, MIN_BADGE_SCALE / scale);

/** Returns the number of road cells within reach of a cell. */
function countRoadCells({ list }: Field, { x, y }: MapCell, reach: number): number {
  let road = 0;
  for (const cell of list) if (cell.isRoad && Math.hypot(cell.x - x, cell.y - y) <= reach) road++;
  return road;
}

/** Draws the field with its pieces and highlights. Everything is placed at full size, then the whole node is scaled. */
export class FieldView extends Node {
  readonly ground: Ground;
  /** Below the pieces, so that their stars and levels stay readable. */
  readonly orbs: ShotLayer;
  /** Above the pieces, so that they don't hide its collapse. */
  readonly gate: Gate;
  readonly #range: Sprite;
  readonly #dropMark: Sprite;
  /** Highlights on the free cells where a dragged piece can be placed. */
  readonly #freeCellLights: PlaceLights;
  readonly #pieces: Node;
  #pieceViews: CellPieceView<MapCell>[] = [];
  #field: Field | undefined;
  #roads: Field['roads'];

  constructor(plateNode: Node) {
    super('field');
    this.ground = this.add(new Ground(plateNode));
    this.orbs = this.add(new ShotLayer('orb'));
    this.#freeCellLights = this.add(new PlaceLights('places'));
    this.#dropMark = this.add(new Sprite('put', 'put'));
    this.#range = this.add(new Sprite('range', 'range'));
    this.#pieces = this.add(new Node('pieces'));
    this.gate = this.add(new Gate());
    this.#dropMark.active = false;
    this.#range.active = false;
  }

  /** Updates the picture. The ground is only redrawn for a new map, new roads or other skins. */
  draw(field: Field): void {
    if (field !== this.#field) this.#showField(field);
    if (field.roads !== this.#roads || this.ground.skinsChanged) this.#drawGround(field);
    this.ground.turnPortals();
    for (const view of this.#pieceViews) view.draw();
  }

  #showField(field: Field): void {
    this.#field = field;
    const { list, layout, scale } = field;
    this.scale = scale;
    this.orbs.scale = 1 / scale;
    this.width = layout.col * CELL;
    this.height = layout.row * CELL;
    while (this.#pieceViews.length > list.length) this.#pieceViews.pop()!.close();
    for (const [index, cell] of list.entries()) {
      if (index === this.#pieceViews.length) this.#pieceViews.push(new CellPieceView(this.#pieces));
      this.#pieceViews[index].assignCell(cell, cellCentre(field, cell), badgeScale(field));
    }
    this.gate.rebuild();
    this.#drawGround(field);
  }

  /** Shows a larger field with an animation. */
  grow(field: Field): void {
    this.draw(field);
    this.scale = 0.8 * field.scale;
    tween<Node>(this).to(0.45, { scale: field.scale }, 'backOut').start();
  }

  /** Shakes the field, for example when a boss appears. */
  shake(): void {
    shakeField(this);
    this.scale = this.#field!.scale;
  }

  /** Draws floor, roads and stones with the player's current skins. */
  #drawGround(field: Field): void {
    this.#roads = field.roads;
    this.ground.draw(field);
    const { x, y } = cellCentre(field, field.layout.end);
    this.gate.place(x, y);
  }

  pieceViewOf(field: Field, { x, y }: MapCell): CellPieceView<MapCell> {
    if (field !== this.#field) this.#showField(field);
    return this.#pieceViews[y * field.layout.col + x];
  }

  /** Highlights the cells that can take a dragged piece. A free cell is brighter the more road is in range of it. */
  highlightTargets(takes: (cell: MapCell) => boolean, reach: number): void {
    const field = this.#field!;
    const free: [cell: MapCell, road: number][] = [];
    for (const view of this.#pieceViews) {
      const { cell } = view;
      if (cell.moving) continue;
      if (cell.type !== -1) view.mark = takes(cell) ? 'lit' : 'dark';
      else if (takes(cell)) free.push([cell, countRoadCells(field, cell, reach)]);
    }
    this.#freeCellLights.clear();
    const maxRoad = Math.max(...free.map(([, road]) => road));
    for (const [cell, road] of free)
      this.#freeCellLights.shine(cellCentre(field, cell), maxRoad > 0 ? road / maxRoad : 0.5);
  }

  clearHighlights(): void {
    this.#freeCellLights.clear();
    for (const view of this.#pieceViews) view.mark = 'normal';
  }

  showDropMark(cell: MapCell, free: boolean): void {
    const { x, y } = cellCentre(this.#field!, cell);
    this.#dropMark.place(x, y);
    this.#dropMark.tint = free ? GREEN : RED;
    this.#dropMark.active = true;
  }

  hideDropMark(): void {
    this.#dropMark.active = false;
  }

  /** Shows a range as a circle. The point and the radius are in units of this node. */
  showRange({ x, y }: Point, radius: number): void {
    this.#range.place(x, y);
    this.#range.width = 2 * radius;
    this.#range.height = 2 * radius;
    this.#range.active = true;
  }

  hideRange(): void {
    this.#range.active = false;
  }
}
