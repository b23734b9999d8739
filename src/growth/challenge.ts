import { decodeNum } from '../core/encoding.ts';
import { Global, PlayerInfo } from '../singletons.ts';

/** Damage that Fun Challenge stages have earned for good. */
export function updateTiaozhanBuff(kind: 'cannon' | 'magic'): void {
  Global.tiaozhanBuff[kind] = decodeNum(PlayerInfo.userData.tiaozhan.buff[kind]);
}
