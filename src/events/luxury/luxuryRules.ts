import { decodeNum } from '../../core/encoding.ts';
import { isRecord } from '../../core/shape.ts';
import { PlayerInfo } from '../../singletons.ts';

/** A day that was paid for, or one of the larger gifts, can be taken. */
export function luxuryCalls(): boolean {
  const { mrhl } = PlayerInfo.userData;
  if (!isRecord(mrhl)) return false;
  const { n, geted, geted68, geted128 } = mrhl;
  return geted.length < decodeNum(n) || decodeNum(geted68) > 0 || decodeNum(geted128) > 0;
}
