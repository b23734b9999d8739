import type { FightGrid, FightPlan } from '../../contracts/battlePage.ts';
import { isGod, isShenMoCanSet, isStar, starDetail } from '../../core/cannonKinds.ts';
import { decodeNum } from '../../core/encoding.ts';
import { allPieces } from '../../core/pieces.ts';
import type { Cell, GridRecord, MapRecord } from '../../core/records.ts';
import { conform, isRecord } from '../../core/shape.ts';
import { mapList } from '../../data/mapLayouts.ts';
import { PlayerInfo } from '../../singletons.ts';
import { TRIALS, type TrialName } from './trials.ts';

const cells = (...places: (readonly [x: number, y: number])[]): Cell[] => places.map(([x, y]) => ({ x, y }));

/** Map of the demon king's castle. The road leads up, across, and down again. */
const CASTLE: Pick<FightPlan, 'layout' | 'roads'> = {
  layout: {
    row: 5,
    col: 5,
    start1: { x: 0, y: 4 },
    end: { x: 4, y: 4 },
    stoneList: cells([2, 4]),
    stoneType: [1],
  },
  roads: {
    road1: cells([0, 3], [0, 2], [0, 1], [0, 0], [1, 0], [2, 0], [3, 0], [4, 0], [4, 1], [4, 2], [4, 3], [4, 4]),
  },
};

/** Returns the index of a storey's map. The tower uses the later maps of the main battle, each for 200 storeys. */
const towerMap = (storey: number): number => Math.min(mapList.length - 1, 3 + Math.floor(storey / 200));

/** Returns the map and the road of a trial stage. */
export function mapOf(trial: TrialName, stage: number): Pick<FightPlan, 'layout' | 'roads'> {
  if (trial === 'mowang') return CASTLE;
  const layout = mapList[towerMap(stage)];
  return { layout, roads: layout.initialPath };
}

const serialNumberOf = ({ d }: { d?: unknown }): number | undefined => starDetail(d)?.i;

/**
 * Returns the cannons of the last fight at their positions, with their current levels. Cannons that the player no
 * longer owns and duplicates in the save are left out.
 */
export function savedLineUp(trial: TrialName): MapRecord[] {
  const { boxData } = PlayerInfo;
  const available = new Map(allPieces(boxData).map((piece) => [serialNumberOf(piece.record), piece]));
  available.delete(undefined);
  const lineUp: MapRecord[] = [];
  for (const saved of conform<MapRecord[]>([], boxData[TRIALS[trial].lineUp])) {
    const piece = isRecord(saved) ? available.get(serialNumberOf(saved)) : undefined;
    if (!piece || !isStar(piece.record.lv)) continue;
    const { x, y } = saved;
    const { type, record } = piece;
    const isOccupied = lineUp.some((other) => other.x === x && other.y === y);
    if (isOccupied || !isShenMoCanSet({ type, lv: record.lv }, lineUp)) continue;
    available.delete(serialNumberOf(saved));
    lineUp.push({ type, lv: record.lv, d: record.d, x, y });
  }
  return lineUp;
}

export function saveLineUp(trial: TrialName, lineUp: readonly MapRecord[]): void {
  PlayerInfo.boxData[TRIALS[trial].lineUp] = lineUp.filter(serialNumberOf).map((piece) => ({ ...piece }));
  PlayerInfo.saveUserData('boxData');
}

/** Clears the saved positions if the next storey has another map. */
export function resetLineUpAfter(storey: number): void {
  if (towerMap(storey + 1) !== towerMap(storey)) saveLineUp('slt', []);
}

/** Sorts star cannons by number of stars, then by level, then by kind. */
function byStrength(a: GridRecord, b: GridRecord): number {
  const [detailA, detailB] = [starDetail(a.d)!, starDetail(b.d)!];
  return (
    decodeNum(detailB.star) - decodeNum(detailA.star) || decodeNum(detailB.l) - decodeNum(detailA.l) || b.lv - a.lv
  );
}

/** Returns the star cannons that can still be placed, by tab of the grid, strongest first. */
export function availableCannons(lineUp: readonly MapRecord[]): FightGrid {
  const placed = new Set(lineUp.map(serialNumberOf));
  const grid: Required<FightGrid> = { 1: [], 2: [], 4: [] };
  for (const { type, record } of allPieces(PlayerInfo.boxData)) {
    const { lv, d } = record;
    if (type === 3 || !isStar(lv) || !d || placed.has(serialNumberOf(record))) continue;
    grid[isGod(lv) ? 4 : type].push({ type, lv, d });
  }
  for (const list of Object.values(grid)) list.sort(byStrength);
  return grid;
}
