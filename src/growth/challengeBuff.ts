import { decodeNum } from '../core/encoding.ts';
import { Global, PlayerInfo } from '../singletons.ts';

/** Updates the permanent damage bonus earned in Fun Challenge stages. */
export function updateTiaozhanBuff(kind: 'cannon' | 'magic'): void {
  Global.tiaozhanBuff[kind] = decodeNum(PlayerInfo.userData.tiaozhan.buff[kind]);
}
