import type { Cell, RoadRecord } from '../../core/records.ts';
import { areRoadsValid, findRoads, type IsBlocked, sameCell } from '../../core/roads.ts';
import { isRecord } from '../../core/shape.ts';
import { defaultCrates, firstCrates, matchGround, matchRoads } from '../../data/matches.ts';
import { Guide, PlayerInfo } from '../../singletons.ts';
import { sanitizeRoad } from '../core/entry.ts';
import { matchCells } from '../ground.ts';

const { start1, stoneList } = matchGround;
/** Cells where no crate can stand. The end isn't listed: a crate there would leave no road anyway. */
const BLOCKED_CELLS = [...stoneList, start1];

/** Positions of the crates and the road around them. A plan always has a road. */
export interface CratePlan {
  readonly crates: readonly Cell[];
  readonly road: RoadRecord;
}

const includesCell = (cells: readonly Cell[], cell: Cell): boolean => cells.some((one) => sameCell(one, cell));

/**
 * Returns a plan for these crates. It keeps the known road if that is still possible. Returns undefined if a crate is
 * in a wrong place or no road is left.
 */
function planOf(crates: readonly Cell[], known?: RoadRecord): CratePlan | undefined {
  if (crates.some((crate) => includesCell(BLOCKED_CELLS, crate))) return undefined;
  const isBlocked: IsBlocked = (x, y) => includesCell(crates, { x, y }) || includesCell(BLOCKED_CELLS, { x, y });
  const road = known && areRoadsValid(matchGround, known, isBlocked) ? known : findRoads(matchGround, isBlocked);
  return road.road1.length > 0 ? { crates, road } : undefined;
}

export const defaultPlan = (): CratePlan => planOf(defaultCrates, matchRoads[0])!;

export function savedPlan(): CratePlan {
  const { pvpPath, pvpBoxs } = PlayerInfo.boxData;
  const saved: unknown[] | undefined = Array.isArray(pvpBoxs) ? pvpBoxs : undefined;
  const isSaved = ({ x, y }: Cell) => saved!.some((crate) => isRecord(crate) && crate.x === x && crate.y === y);
  const crates = saved ? matchCells.filter(isSaved) : Guide?.lesson === 'match' ? firstCrates : defaultCrates;
  return planOf(crates, pvpPath ? sanitizeRoad(pvpPath) : undefined) ?? defaultPlan();
}

export function savePlan({ crates, road }: CratePlan): void {
  const { boxData } = PlayerInfo;
  boxData.pvpPath = road;
  boxData.pvpBoxs = matchCells.filter((cell) => includesCell(crates, cell));
  PlayerInfo.saveUserData('boxData');
}

/** Where a crate is dropped: on a cell, clearly outside of the field, or on the border between the two. */
export type DropTarget = Cell | 'off' | undefined;

/**
 * Returns the plan after a crate was dropped. Returns undefined if the crate must go back, because the cell isn't free
 * or no road would be left. `from` is undefined for a new crate.
 */
export function planAfterDrop(
  { crates }: CratePlan,
  from: Cell | undefined,
  target: DropTarget,
): CratePlan | undefined {
  const others = crates.filter((crate) => crate !== from);
  if (target === 'off') return from && planOf(others);
  return !target || includesCell(crates, target) ? undefined : planOf([...others, target]);
}
