import type { PlayerInfoApi } from '../../contracts/services.ts';
import { repairPiece } from '../../core/pieces.ts';
import type { Cell, MapRecord, RoadRecord } from '../../core/records.ts';
import { areRoadsValid, findRoads, type IsBlocked, roadsWithStarts, sameCell } from '../../core/roads.ts';
import { mapList } from '../../data/mapLayouts.ts';
import { clearPiece, placePiece } from './cellPieces.ts';
import { blocksRoad, createField, setRoads } from './field.ts';
import { updateGodBuffs } from './fieldPieces.ts';
import type { Battle, Field, FightMap, MapCell, MapGround, MapLayout } from './model.ts';
import { placeBest } from './placement.ts';
import { clearMonsters } from './waves.ts';

/** Opens maps on the battlefield: the player's own, from the saved records, and those of special fights. */

/** The saved records of the player's own battlefield. */
export type FieldRecords = Pick<PlayerInfoApi, 'userData' | 'boxData' | 'mapPathData' | 'saveUserData'>;

/** Replaces the roads. The wave starts again, because its monsters were on the old roads. */
function changeRoads(battle: Battle, roads: RoadRecord): void {
  clearMonsters(battle);
  setRoads(battle.field, roads);
}

/** Replaces the whole field. Pieces outside the grid stay in the records, but aren't shown. */
function replaceField(
  battle: Battle,
  layout: MapGround,
  mapIndex: number,
  roads: RoadRecord,
  pieces: readonly MapRecord[],
): void {
  battle.shots.clear();
  // Clear the old cells too: other code may still have references to them.
  for (const cell of battle.field.list) clearPiece(battle, cell);
  battle.field = createField(battle, layout, mapIndex);
  changeRoads(battle, roads);
  for (const piece of pieces) {
    const cell = battle.field.cells[piece.x]?.[piece.y];
    if (cell?.type === -1) placePiece(battle, cell, piece);
  }
  updateGodBuffs(battle);
}

const isFixed = ({ start1, start2, start3, end, stoneList }: MapGround, cell: Cell): boolean =>
  [start1, start2, start3, end, ...stoneList].some((other) => other && sameCell(other, cell));

const reachEnd = (layout: MapGround, roads: RoadRecord): boolean =>
  roadsWithStarts(layout, roads).every(({ cells }) => cells.length > 0);

/**
 * Returns the saved roads if they fit the pieces, otherwise new roads around the pieces. Returns undefined if a piece
 * is on a start, the end or a stone, or if the pieces block every way.
 */
export function roadsAround(layout: MapLayout, mapIndex: number, saved: RoadRecord | null, pieces: readonly Cell[]) {
  if (pieces.some((piece) => isFixed(layout, piece))) return undefined;
  const isBlocked: IsBlocked = (x, y) =>
    pieces.some((piece) => piece.x === x && piece.y === y) ||
    (isFixed(layout, { x, y }) && !sameCell(layout.end, { x, y }));
  if (saved && (saved.mapIndex ?? mapIndex) === mapIndex && areRoadsValid(layout, saved, isBlocked)) return saved;
  const found = findRoads(layout, isBlocked);
  return reachEnd(layout, found) ? found : undefined;
}

function saveRoads(records: FieldRecords, roads: RoadRecord, mapIndex: number): void {
  records.mapPathData = { ...roads, mapIndex };
  records.saveUserData('mapPathData');
}

function repairPieces(records: FieldRecords): void {
  const { userData, boxData } = records;
  const before = userData.NV;
  const nextSerial = () => {
    userData.NV = (userData.NV ?? 0) + 1;
    return userData.NV;
  };
  for (const record of boxData.mapBox) repairPiece(record.type, record, nextSerial);
  if (userData.NV === before) return;
  records.saveUserData('userData');
  records.saveUserData('boxData');
}

/**
 * Opens the player's own battlefield. Does nothing during a special fight, which returns here at its end. Returns true
 * if all pieces had to be placed again; then the merge grid has changed as well.
 */
export function openOwnField(battle: Battle, records: FieldRecords, mapIndex = battle.field.mapIndex): boolean {
  if (battle.fight) return false;
  repairPieces(records);
  const layout = mapList[mapIndex];
  const { mapBox } = records.boxData;
  const roads = roadsAround(layout, mapIndex, records.mapPathData, mapBox);
  if (!roads) {
    bestMap(battle, records, false, mapIndex);
    return true;
  }
  replaceField(battle, layout, mapIndex, roads, mapBox);
  saveRoads(records, roads, mapIndex);
  return false;
}

/** Places the player's cannons automatically, or removes all pieces with `clear`. Uses the default roads. */
export function bestMap(battle: Battle, records: FieldRecords, clear = false, mapIndex = battle.field.mapIndex): void {
  const layout = mapList[mapIndex];
  placeBest(records.boxData, layout, records.userData.bestStage, clear);
  if (!battle.fight) replaceField(battle, layout, mapIndex, layout.initialPath, records.boxData.mapBox);
  saveRoads(records, layout.initialPath, mapIndex);
  records.saveUserData('boxData');
}

/**
 * Switches to a larger layout once the best stage has reached it. Only the first switch keeps the player's placement.
 */
export function switchToLargerMap(battle: Battle, records: FieldRecords, mapIndex: number): boolean {
  if (battle.fight || mapIndex <= battle.field.mapIndex) return false;
  if (mapIndex === 1) openOwnField(battle, records, mapIndex);
  else bestMap(battle, records, false, mapIndex);
  return true;
}

/**
 * Finds new roads around the pieces after a change in the formation editor. Returns true if there were none and all
 * pieces had to be placed again.
 */
export function recalculateRoads(battle: Battle, records: FieldRecords): boolean {
  const { field } = battle;
  if (battle.fight) return false;
  const roads = findRoads(field.layout, (x, y) => blocksRoad(field.cells[x][y]));
  if (!reachEnd(field.layout, roads)) {
    bestMap(battle, records);
    return true;
  }
  changeRoads(battle, roads);
  saveRoads(records, roads, field.mapIndex);
  return false;
}

/** Returns whether every road can still reach the end if a piece moves from the cell `left` to `taken`. */
export function keepsRoadsOpen({ layout, cells }: Field, taken: MapCell, left?: MapCell): boolean {
  const isBlocked: IsBlocked = (x, y) => {
    const cell = cells[x][y];
    return cell === taken || (cell !== left && blocksRoad(cell));
  };
  return reachEnd(layout, findRoads(layout, isBlocked));
}

/** Opens the map of a special fight. Removes pieces from the list that stand on roads or obstacles. */
export function openMap(battle: Battle, { layout, roads, pieces }: Omit<FightMap, 'kind'>): void {
  const fits = (cell: Cell) =>
    !isFixed(layout, cell) &&
    !roadsWithStarts(layout, roads).some(({ cells }) => cells.some((other) => sameCell(other, cell)));
  pieces.splice(0, pieces.length, ...pieces.filter(fits));
  replaceField(battle, layout, battle.field.mapIndex, roads, pieces);
}
