import { isStar, starDetail } from '../../core/cannonKinds.ts';
import { decodeNum } from '../../core/encoding.ts';
import { allPieces } from '../../core/pieces.ts';
import type { StarCannonRecord } from '../../core/records.ts';
import { boxsMap, composeBoxs, PlayerInfo } from '../../singletons.ts';
import type { CannonLook } from '../../ui/cannonCell.ts';
import { refuse } from '../refuse.ts';

/**
 * A star cannon, god or demon that the player owns. `d` is the record in the save itself, not a copy; it stays the same
 * object when the cannon moves, so it identifies the cannon.
 */
export interface StarCannon extends CannonLook {
  type: 1 | 2;
  /** Level, from 1. */
  strength: number;
  d: StarCannonRecord;
}

type Piece = ReturnType<typeof allPieces>[number];

const isStarCannon = ({ type, record: { lv, d } }: Piece): boolean => type !== 3 && isStar(lv) && d !== undefined;

function toStarCannon({ type, record: { lv, d } }: Piece): StarCannon {
  const detail = starDetail(d)!;
  const star = Math.max(1, decodeNum(detail.star));
  return { type: type as 1 | 2, lv, d: detail, star, strength: Math.max(1, decodeNum(detail.l)) };
}

/** Returns all star cannons on the field and in the merge grid, strongest first. */
export const starCannons = (): StarCannon[] =>
  allPieces(PlayerInfo.boxData)
    .filter(isStarCannon)
    .map(toStarCannon)
    .sort((a, b) => b.star - a.star || b.strength - a.strength || b.lv - a.lv);

/** Returns the cannon that this record belongs to, or undefined if the player no longer owns it. */
export function cannonWith(detail: StarCannonRecord): StarCannon | undefined {
  const piece = allPieces(PlayerInfo.boxData).find(({ record }) => record.d === detail);
  return piece && toStarCannon(piece);
}

/** Like `cannonWith`, but shows an error if the cannon is gone. Call it before the player pays for an upgrade. */
export function requireCannon(detail: StarCannonRecord): StarCannon | undefined {
  const cannon = cannonWith(detail);
  if (!cannon) refuse('数据错误，请尝试重启');
  return cannon;
}

/** Saves a changed cannon and updates it on the field and in the merge grid. */
export function saveCannon({ i }: StarCannonRecord): void {
  PlayerInfo.saveUserData('boxData');
  boxsMap.refreshPaoBydId(i);
  composeBoxs.redraw();
}
