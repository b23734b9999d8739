import { decodeNum } from '../../core/encoding.ts';
import { isStar, starDetail } from '../../core/kinds.ts';
import { ownPieces } from '../../core/pieces.ts';
import type { StarCannonRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { boxsMap, composeBoxs, GameAudio, PlayerInfo } from '../../singletons.ts';
import type { CannonLook } from '../../ui/cannonCell.ts';

/** A star cannon, god or demon of the player, read from its record. The detail is the same object wherever it goes. */
export interface StarCannon extends CannonLook {
  type: 1 | 2;
  strength: number;
  d: StarCannonRecord;
}

type Piece = ReturnType<typeof ownPieces>[number];

const isStarCannon = ({ type, record: { lv, d } }: Piece): boolean => type !== 3 && isStar(lv) && d !== undefined;

function read({ type, record: { lv, d } }: Piece): StarCannon {
  const detail = starDetail(d)!;
  const star = Math.max(1, decodeNum(detail.star));
  return { type: type as 1 | 2, lv, d: detail, star, strength: Math.max(1, decodeNum(detail.l)) };
}

/** On the field and on the grid, the strongest first. */
export const starCannons = (): StarCannon[] =>
  ownPieces(PlayerInfo.boxData)
    .filter(isStarCannon)
    .map(read)
    .sort((a, b) => b.star - a.star || b.strength - a.strength || b.lv - a.lv);

export function cannonWith(detail: StarCannonRecord): StarCannon | undefined {
  const piece = ownPieces(PlayerInfo.boxData).find(({ record }) => record.d === detail);
  return piece && read(piece);
}

export function refuse(text: string): false {
  GameAudio?.playEff('refused');
  tip(text);
  return false;
}

/** Nothing is paid for a cannon that has gone. */
export function present(detail: StarCannonRecord): StarCannon | undefined {
  const cannon = cannonWith(detail);
  if (!cannon) refuse('数据错误，请尝试重启');
  return cannon;
}

/** After a change: the save, the field and the grid know the cannon as it is now. */
export function keepCannon({ i }: StarCannonRecord): void {
  PlayerInfo.saveUserData('boxData');
  boxsMap.refreshPaoBydId(i);
  composeBoxs.redraw();
}
