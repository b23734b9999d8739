import type { PlayerInfoApi } from '../../contracts/services.ts';
import { repairPiece } from '../../core/pieces.ts';
import type { Cell, MapRecord, RoadRecord } from '../../core/records.ts';
import { coursesOf, findRoads, type IsBlocked, roadsFit, sameCell } from '../../core/roads.ts';
import { mapList } from '../../data/mapLayouts.ts';
import { blocksRoad, createField, layRoads } from './field.ts';
import { heedGods } from './garrison.ts';
import { clearPiece, placePiece } from './guns.ts';
import type { Battle, Field, FightMap, MapCell, MapGround, MapLayout } from './model.ts';
import { placeBest } from './placement.ts';
import { clearMonsters } from './waves.ts';

/** Puts maps on the battlefield: the player's own, kept in the records, and those of special fights. */

/** The records that the player's own battlefield lives in. */
export type HomeRecords = Pick<PlayerInfoApi, 'userData' | 'boxData' | 'mapPathData' | 'saveUserData'>;

/** Nobody walks on along a road that is gone: the wave begins again on the new ones. */
function changeRoads(battle: Battle, roads: RoadRecord): void {
  clearMonsters(battle);
  layRoads(battle.field, roads);
}

/** Replaces the whole field. Pieces outside its grid stay in their list unseen. */
function setUp(
  battle: Battle,
  layout: MapGround,
  mapIndex: number,
  roads: RoadRecord,
  pieces: readonly MapRecord[],
): void {
  battle.shots.clear();
  // Whoever still holds a cell of the old field finds it empty.
  for (const cell of battle.field.list) clearPiece(battle, cell);
  battle.field = createField(battle, layout, mapIndex);
  changeRoads(battle, roads);
  for (const piece of pieces) {
    const cell = battle.field.cells[piece.x]?.[piece.y];
    if (cell?.type === -1) placePiece(battle, cell, piece);
  }
  heedGods(battle);
}

const isFixed = ({ start1, start2, start3, end, stoneList }: MapGround, cell: Cell): boolean =>
  [start1, start2, start3, end, ...stoneList].some((other) => other && sameCell(other, cell));

const leadHome = (layout: MapGround, roads: RoadRecord): boolean =>
  coursesOf(layout, roads).every(({ cells }) => cells.length > 0);

/** The saved roads, or others around the pieces when those don't fit; none when a piece stands wrong or walls a road. */
export function roadsAround(layout: MapLayout, mapIndex: number, saved: RoadRecord | null, pieces: readonly Cell[]) {
  if (pieces.some((piece) => isFixed(layout, piece))) return undefined;
  const isBlocked: IsBlocked = (x, y) =>
    pieces.some((piece) => piece.x === x && piece.y === y) ||
    (isFixed(layout, { x, y }) && !sameCell(layout.end, { x, y }));
  if (saved && (saved.mapIndex ?? mapIndex) === mapIndex && roadsFit(layout, saved, isBlocked)) return saved;
  const found = findRoads(layout, isBlocked);
  return leadHome(layout, found) ? found : undefined;
}

function keepRoads(records: HomeRecords, roads: RoadRecord, mapIndex: number): void {
  records.mapPathData = { ...roads, mapIndex };
  records.saveUserData('mapPathData');
}

function repairPieces(records: HomeRecords): void {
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
 * Shows the player's own battlefield, unless a special fight is on: that leads back here. True when the pieces had to
 * be placed anew: the merge grid has changed as well.
 */
export function openHome(battle: Battle, records: HomeRecords, mapIndex = battle.field.mapIndex): boolean {
  if (battle.fight) return false;
  repairPieces(records);
  const layout = mapList[mapIndex];
  const { mapBox } = records.boxData;
  const roads = roadsAround(layout, mapIndex, records.mapPathData, mapBox);
  if (!roads) {
    bestMap(battle, records, false, mapIndex);
    return true;
  }
  setUp(battle, layout, mapIndex, roads, mapBox);
  keepRoads(records, roads, mapIndex);
  return false;
}

/** Places the player's cannons by themselves, or takes all pieces off; the roads are the layout's own. */
export function bestMap(battle: Battle, records: HomeRecords, clear = false, mapIndex = battle.field.mapIndex): void {
  const layout = mapList[mapIndex];
  placeBest(records.boxData, layout, records.userData.bestStage, clear);
  if (!battle.fight) setUp(battle, layout, mapIndex, layout.initialPath, records.boxData.mapBox);
  keepRoads(records, layout.initialPath, mapIndex);
  records.saveUserData('boxData');
}

/** Takes the next layout when the best stage has reached it. Only the first change keeps the player's placement. */
export function growHome(battle: Battle, records: HomeRecords, mapIndex: number): boolean {
  if (battle.fight || mapIndex <= battle.field.mapIndex) return false;
  if (mapIndex === 1) openHome(battle, records, mapIndex);
  else bestMap(battle, records, false, mapIndex);
  return true;
}

/**
 * Searches the roads anew around what stands on the field, after a change in the formation editor. True when there
 * were none and the pieces had to be placed anew.
 */
export function renewRoads(battle: Battle, records: HomeRecords): boolean {
  const { field } = battle;
  if (battle.fight) return false;
  const roads = findRoads(field.layout, (x, y) => blocksRoad(field.cells[x][y]));
  if (!leadHome(field.layout, roads)) {
    bestMap(battle, records);
    return true;
  }
  changeRoads(battle, roads);
  keepRoads(records, roads, field.mapIndex);
  return false;
}

/** Whether every road still reaches the end when a piece moves onto a cell, away from another one. */
export function leavesRoadsOpen({ layout, cells }: Field, taken: MapCell, left?: MapCell): boolean {
  const isBlocked: IsBlocked = (x, y) => {
    const cell = cells[x][y];
    return cell === taken || (cell !== left && blocksRoad(cell));
  };
  return leadHome(layout, findRoads(layout, isBlocked));
}

/** Shows the map of a special fight. */
export function openMap(battle: Battle, { layout, roads, pieces }: Omit<FightMap, 'kind'>): void {
  const fits = (cell: Cell) =>
    !isFixed(layout, cell) &&
    !coursesOf(layout, roads).some(({ cells }) => cells.some((other) => sameCell(other, cell)));
  pieces.splice(0, pieces.length, ...pieces.filter(fits));
  setUp(battle, layout, battle.field.mapIndex, roads, pieces);
}
