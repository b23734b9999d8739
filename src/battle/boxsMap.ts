import type { BoxsMapApi, FieldPiece, PaoStats, PlacedPiece } from '../contracts/battlePage.ts';
import { GetMapIndex } from '../core/cannonRules.ts';
import type { BigNum, Cell } from '../core/records.ts';
import { Component } from '../engine/component.ts';
import type { Node, Point } from '../engine/node.ts';
import { composeBoxs, PlayerInfo } from '../singletons.ts';
import type { CellPieceView } from '../ui/field/cellPieceView.ts';
import { cellCentre } from '../ui/field/ground.ts';
import { MergeLights } from '../ui/mergeLights.ts';
import { mergePiece, rangeInCells, refreshRange, statsOf } from './core/cellPieces.ts';
import { CELL } from './core/constants.ts';
import { cellAt } from './core/field.ts';
import { findStarCannon, putPiece, refreshCannons, removePiece, restoreAllOrbs } from './core/fieldPieces.ts';
import { isCannon } from './core/gun.ts';
import type { Battle, BattlePet, MapCell } from './core/model.ts';
import { bestMap, keepsRoadsOpen, openOwnField, recalculateRoads, switchToLargerMap } from './core/ownField.ts';
import { fieldPicture } from './fieldPicture.ts';
import type { FieldView } from './fieldView.ts';

/** The battlefield for the rest of the game: opens maps, places pieces and shows where a dragged piece can go. */
export class BoxsMap extends Component<FieldView> implements BoxsMapApi {
  readonly WIDTH = CELL;
  readonly #battle: Battle;
  readonly #lights = new MergeLights();

  constructor(battle: Battle) {
    super();
    this.#battle = battle;
  }

  protected override load(): void {
    openOwnField(this.#battle, PlayerInfo, GetMapIndex(PlayerInfo.userData.bestStage));
  }

  get mapIndex(): number {
    return this.#battle.field.mapIndex;
  }

  bestMap(mode?: 'clsAll'): void {
    bestMap(this.#battle, PlayerInfo, mode === 'clsAll');
    composeBoxs.redraw();
  }

  checkIsNextMap(): void {
    const next = GetMapIndex(PlayerInfo.userData.bestStage);
    if (next <= this.mapIndex) return;
    composeBoxs.clsSelect();
    if (!switchToLargerMap(this.#battle, PlayerInfo, next)) return;
    composeBoxs.redraw();
    this.node.grow(this.#battle.field);
  }

  initMap(): void {
    if (openOwnField(this.#battle, PlayerInfo)) composeBoxs.redraw();
  }

  showPath(): void {
    if (recalculateRoads(this.#battle, PlayerInfo)) composeBoxs.redraw();
  }

  updateStoneOrResearchBuff(): void {
    refreshCannons(this.#battle);
  }

  updateStoneOrResearchBuffById(id: number): void {
    refreshCannons(this.#battle, id);
  }

  refreshPaoRange(): void {
    for (const cell of this.#battle.field.list) if (cell.isPao) refreshRange(this.#battle, cell);
  }

  getPaoById(serial: number): MapCell | undefined {
    return findStarCannon(this.#battle.field, serial);
  }

  refreshPaoBydId(serial: number): void {
    const cell = this.getPaoById(serial);
    if (!cell || cell.type <= 0) return;
    // Copy the piece first, because `setPao` clears the cell.
    const { type, lv, d } = cell as FieldPiece;
    this.setPao(cell, { type, lv, d });
  }

  getPaoStats(piece: PlacedPiece): PaoStats {
    const { x = -1, y = -1 } = piece;
    const cell = this.#battle.field.cells[x]?.[y];
    // During the merge animation the cell still has the attributes of the old piece.
    if (cell && isCannon(cell) && cell.merging === 0) return cell;
    return { ...statsOf(this.#battle, piece), range_ge: rangeInCells(this.#battle, piece.type, piece.lv) };
  }

  getHighestDamage(): BigNum {
    return this.#battle.field.getHighestDamage();
  }

  resetFQ(): void {
    restoreAllOrbs(this.#battle);
  }

  get pet(): BattlePet | undefined {
    return this.#battle.pet;
  }
  set pet(pet: BattlePet | undefined) {
    this.#battle.pet = pet;
  }

  createPicture = fieldPicture;

  getBoxByPos(at: Point, includeBlocked = false): MapCell | undefined {
    const { field } = this.#battle;
    const { x, y } = this.node.fromWorld(at);
    return cellAt(field, x * field.scale, y * field.scale, includeBlocked);
  }

  getPosByColRow(x: number, y: number): Point {
    return this.node.toWorld(cellCentre(this.#battle.field, { x, y }));
  }

  checkRoad(taken: Cell, freed?: Cell): boolean {
    const { field } = this.#battle;
    const cellOf = ({ x, y }: Cell) => field.cells[x][y];
    return keepsRoadsOpen(field, cellOf(taken), freed && cellOf(freed));
  }

  #pieceViewOf(cell: MapCell): CellPieceView<MapCell> {
    return this.node.pieceViewOf(this.#battle.field, cell);
  }

  figerMove(cell: MapCell, layer: Node): Node {
    const figure = this.#pieceViewOf(cell).lift(layer);
    // Set this only after `lift`: it ends a flight back to the cell, and the end of that flight resets `moving`.
    cell.moving = true;
    return figure;
  }

  figerReturn(cell: MapCell, landed?: () => void): void {
    this.#pieceViewOf(cell).returnToCell(() => {
      cell.moving = false;
      landed?.();
    });
  }

  setPao(cell: MapCell, piece: FieldPiece, from?: Point): boolean {
    const placed = putPiece(this.#battle, cell, piece);
    if (placed) this.#pieceViewOf(cell).pop(from);
    return placed;
  }

  lvUp(cell: MapCell, grown: FieldPiece): void {
    mergePiece(this.#battle, cell, grown);
    this.#pieceViewOf(cell).showMerge(this.#lights);
  }

  clsPao(cell: MapCell): void {
    removePiece(this.#battle, cell);
  }

  setCantCompose({ type, lv }: FieldPiece, takes: (cell: MapCell) => boolean): void {
    this.node.highlightTargets(takes, rangeInCells(this.#battle, type, lv));
  }

  clsCanOrNotCompose(): void {
    this.node.clearHighlights();
  }

  showCanPut(cell: MapCell, free: boolean): void {
    this.node.showDropMark(cell, free);
  }

  hideCanPut(): void {
    this.node.hideDropMark();
  }

  showRange({ type, lv }: FieldPiece, at: Point): void {
    if (type === 3) this.node.hideRange();
    else this.node.showRange(this.node.fromWorld(at), rangeInCells(this.#battle, type, lv) * CELL);
  }

  hideRange(): void {
    this.node.hideRange();
  }
}
