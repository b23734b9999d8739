import type { Goods } from '../../contracts/store.ts';
import { tip } from '../../core/tip.ts';

/** Orders something for money. */
export function order(_goods: Goods, _yuan: number): void {
  tip('IOS系统暂不支持');
}
