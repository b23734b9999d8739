import { isShenMoCanSet } from '../../core/cannonKinds.ts';
import { isOpen } from '../../core/features.ts';
import type { BoxData, Cell, GridRecord, MapRecord, PieceType } from '../../core/records.ts';
import { sameCell } from '../../core/roads.ts';
import type { MapLayout } from './model.ts';

/** Automatic placement of cannons. It changes only the saved records, not the battlefield. */

const gridOf = (boxData: BoxData, type: PieceType): GridRecord[] => boxData[`haveBoxType${type}`];

const withDetail = <T extends object>(record: T, { d }: GridRecord): T & GridRecord =>
  ({ ...record, ...(d && { d }) }) as T & GridRecord;

/** Moves the cannons on the field to the recommended cells. Everything else returns to the merge grid. */
function moveToRecommendedCells(boxData: BoxData, { initialBoxs }: MapLayout, clear: boolean): void {
  const returned: MapRecord[] = [];
  const placed = new Set<MapRecord>();
  for (const type of [1, 2, 3] as const) {
    const cells = clear ? [] : initialBoxs.filter((cell) => cell.type === type);
    boxData.mapBox
      .filter((record) => record.type === type)
      .forEach((record, i) => {
        const cell = cells[i];
        if (!cell) returned.push(record);
        else {
          record.x = cell.x;
          record.y = cell.y;
          placed.add(record);
        }
      });
  }
  for (const record of returned) gridOf(boxData, record.type).unshift(withDetail({ lv: record.lv }, record));
  boxData.mapBox = boxData.mapBox.filter((record) => placed.has(record));
}

function freeCells({ row, col, start1, start2, start3, stoneList, initialPath }: MapLayout, taken: Cell[]): Cell[] {
  const { road1, road2 = [], road3 = [] } = initialPath;
  const used = [start1, start2, start3, ...stoneList, ...road1, ...road2, ...road3, ...taken];
  const cells: Cell[] = [];
  for (let y = 0; y < row; y++) for (let x = 0; x < col; x++) cells.push({ x, y });
  return cells.filter((cell) => !used.some((other) => other && sameCell(other, cell)));
}

/** Fills the free cells with cannons from the merge grid, light and shadow cannons in turn. */
function fillFreeCells(boxData: BoxData, layout: MapLayout, bestStage: number): void {
  const { mapBox } = boxData;
  const free = freeCells(layout, mapBox);
  const placed = new Set<GridRecord>();
  const place = (type: 1 | 2, record: GridRecord | undefined) => {
    const cell = free[0];
    if (!record || !cell || !isShenMoCanSet({ type, lv: record.lv }, mapBox)) return;
    free.shift();
    mapBox.push(withDetail({ type, lv: record.lv, ...cell }, record));
    placed.add(record);
  };
  const lights = boxData.haveBoxType1;
  const shadows = isOpen('shadow', { bestStage }) ? boxData.haveBoxType2 : [];
  for (let i = 0; free.length > 0 && i < Math.max(lights.length, shadows.length); i++) {
    place(1, lights[i]);
    place(2, shadows[i]);
  }
  boxData.haveBoxType1 = lights.filter((record) => !placed.has(record));
  boxData.haveBoxType2 = boxData.haveBoxType2.filter((record) => !placed.has(record));
}

/** Places the player's cannons as the layout recommends, or removes all pieces from the field if `clear` is set. */
export function placeBest(boxData: BoxData, layout: MapLayout, bestStage: number, clear = false): void {
  moveToRecommendedCells(boxData, layout, clear);
  if (!clear) fillFreeCells(boxData, layout, bestStage);
}
