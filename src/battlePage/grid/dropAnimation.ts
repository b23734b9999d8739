import type { MapCell } from '../../battle/core/model.ts';
import type { Node, Point } from '../../engine/node.ts';
import { boxsMap } from '../../singletons.ts';
import type { MergeLights } from '../../ui/mergeLights.ts';
import type { Board } from '../rules/board.ts';
import type { Outcome } from '../rules/dropping.ts';
import { pieceAt } from '../rules/field.ts';
import { piecesOnTab } from '../rules/tabs.ts';
import { type DraggedPiece, flyBack, type Spot } from './drag.ts';
import type { GridTabs } from './gridTabs.ts';
import type { GridView } from './gridView.ts';
import type { TabFlights } from './tabFlights.ts';

/** The views that show the pieces outside the field. */
export interface GridViews {
  readonly grid: GridView;
  readonly tabs: GridTabs;
  /** Layer above the page. */
  readonly layer: Node;
  readonly flights: TabFlights;
  readonly lights: MergeLights;
}

const centreOf = ({ x, y }: MapCell): Point => boxsMap.getPosByColRow(x, y);

const placeOnField = (board: Board, cell: MapCell, from: Point): boolean =>
  boxsMap.setPao(cell, pieceAt(board.map, cell)!, from);

/**
 * Shows a piece that was dropped on the field. One that it replaces goes to the old place of the dropped one, or to its
 * tab.
 */
function showDropOnField(board: Board, dragged: DraggedPiece, cell: MapCell, outcome: Outcome): void {
  placeOnField(board, cell, dragged.figure.toWorld());
  if (dragged.from === 'grid') {
    dragged.cell.hide();
    if (outcome.kind === 'swap' && outcome.returned?.tab === board.tab) dragged.cell.show(outcome.returned);
  } else if (outcome.kind === 'swap') placeOnField(board, dragged.cell, centreOf(cell));
  else boxsMap.clsPao(dragged.cell);
}

/** Updates cells and pictures after a drop. Each piece moves from the place where the player last saw it. */
export function showDrop(views: GridViews, board: Board, dragged: DraggedPiece, spot: Spot, outcome: Outcome): void {
  const { grid, tabs, layer, flights, lights } = views;
  const from = spot.on === 'map' ? centreOf(spot.cell) : dragged.figure.toWorld();
  if (outcome.kind === 'merge') {
    if (dragged.from === 'map') boxsMap.clsPao(dragged.cell);
    else dragged.cell.hide();
    if (spot.on === 'map') boxsMap.lvUp(spot.cell, pieceAt(board.map, spot.cell)!);
    else spot.cell!.showMerged(lights);
  } else if (spot.on === 'map') {
    showDropOnField(board, dragged, spot.cell, outcome);
  } else if (dragged.from === 'grid') {
    grid.swap(dragged.cell, spot.cell!);
    flyBack(dragged);
  } else boxsMap.clsPao(dragged.cell);
  grid.update(piecesOnTab(board));

  const returned = 'returned' in outcome ? outcome.returned : undefined;
  if (returned?.tab === board.tab) grid.cellOf(returned.record)!.flyInFrom(layer, from);
  else if (returned) flights.send(returned, layer.fromWorld(from), tabs.placeOf(returned.tab));
}
