import { DESIGN } from '../../engine/stage.ts';
import { Global } from '../../singletons.ts';

/** How far the bar keeps clear of the system's own at the lower edge: no further than a tall screen has room for. */
export function bottomInset(height: number): number {
  const spare = (height - DESIGN.height - Global.topDis) / 4;
  return Math.max(0, Math.min(spare, Global.bottomDis));
}
