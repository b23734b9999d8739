import type { Cell, RoadRecord } from '../../core/records.ts';
import { findRoads, type IsBlocked, roadsFit, sameCell } from '../../core/roads.ts';
import { isRecord } from '../../core/shape.ts';
import { defaultCrates, firstCrates, matchGround, matchRoads } from '../../data/matches.ts';
import { Guide, PlayerInfo } from '../../singletons.ts';
import { checkRoad } from '../core/entry.ts';
import { matchCells } from '../ground.ts';

const { start1, stoneList } = matchGround;
/** Cells where no crate can stand. The end isn't listed: a crate there would leave no road anyway. */
const FIXED = [...stoneList, start1];

/** Positions of the crates and the road around them. A plan always has a road. */
export interface Plan {
  readonly crates: readonly Cell[];
  readonly road: RoadRecord;
}

const isIn = (cells: readonly Cell[], cell: Cell): boolean => cells.some((one) => sameCell(one, cell));

/**
 * Returns a plan for these crates. It keeps the known road if that is still possible. Returns undefined if a crate is
 * in a wrong place or no road is left.
 */
function planOf(crates: readonly Cell[], known?: RoadRecord): Plan | undefined {
  if (crates.some((crate) => isIn(FIXED, crate))) return undefined;
  const isBlocked: IsBlocked = (x, y) => isIn(crates, { x, y }) || isIn(FIXED, { x, y });
  const road = known && roadsFit(matchGround, known, isBlocked) ? known : findRoads(matchGround, isBlocked);
  return road.road1.length > 0 ? { crates, road } : undefined;
}

export const defaultPlan = (): Plan => planOf(defaultCrates, matchRoads[0])!;

export function savedPlan(): Plan {
  const { pvpPath, pvpBoxs } = PlayerInfo.boxData;
  const saved: unknown[] | undefined = Array.isArray(pvpBoxs) ? pvpBoxs : undefined;
  const isSaved = ({ x, y }: Cell) => saved!.some((crate) => isRecord(crate) && crate.x === x && crate.y === y);
  const crates = saved ? matchCells.filter(isSaved) : Guide?.lesson === 'match' ? firstCrates : defaultCrates;
  return planOf(crates, pvpPath ? checkRoad(pvpPath) : undefined) ?? defaultPlan();
}

export function keepPlan({ crates, road }: Plan): void {
  const { boxData } = PlayerInfo;
  boxData.pvpPath = road;
  boxData.pvpBoxs = matchCells.filter((cell) => isIn(crates, cell));
  PlayerInfo.saveUserData('boxData');
}

/** Where a crate is dropped: on a cell, clearly outside of the field, or on the border between the two. */
export type Landing = Cell | 'off' | undefined;

/**
 * Returns the plan after a crate was dropped. Returns undefined if the crate must go back, because the cell isn't free
 * or no road would be left. `from` is undefined for a new crate.
 */
export function drop({ crates }: Plan, from: Cell | undefined, landing: Landing): Plan | undefined {
  const others = crates.filter((crate) => crate !== from);
  if (landing === 'off') return from && planOf(others);
  return !landing || isIn(crates, landing) ? undefined : planOf([...others, landing]);
}
