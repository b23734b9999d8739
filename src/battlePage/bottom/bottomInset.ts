import { DESIGN } from '../../engine/stage.ts';
import { Global } from '../../singletons.ts';

/**
 * Returns the distance between the bar and the lower edge of the screen. It leaves space for the system's own bar, as
 * far as the screen is tall enough.
 */
export function bottomInset(height: number): number {
  const spare = (height - DESIGN.height - Global.topDis) / 4;
  return Math.max(0, Math.min(spare, Global.bottomDis));
}
