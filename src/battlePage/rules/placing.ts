import { isShenMoCanSet } from '../../core/cannonKinds.ts';
import type { MapRecord, TowerRecord } from '../../core/records.ts';
import { BOARD_TEXT } from '../../data/mergeGrid.ts';
import { talouMaxCount } from '../../data/towers.ts';
import type { Piece } from './board.ts';

const towerKind = (piece: { d?: unknown }): number => (piece.d as TowerRecord | undefined)?.t ?? 0;

function towerRefusal(kind: number, map: readonly MapRecord[]): string | undefined {
  const towers = map.filter(({ type }) => type === 3);
  if (kind === 0) return BOARD_TEXT.baseTower;
  if (towers.some((tower) => towerKind(tower) === kind)) return BOARD_TEXT.sameTower;
  return towers.length >= talouMaxCount ? BOARD_TEXT.towerLimit : undefined;
}

/** Returns why a piece of the grid can't be placed on the field. `leaving` is the piece that it would replace. */
export function placementRefusal(
  { type, record }: Piece,
  map: readonly MapRecord[],
  leaving?: MapRecord,
): string | undefined {
  const staying = map.filter((other) => other !== leaving);
  if (type === 3) return towerRefusal(towerKind(record), staying);
  return isShenMoCanSet({ type, lv: record.lv }, staying) ? undefined : BOARD_TEXT.sameGod;
}
