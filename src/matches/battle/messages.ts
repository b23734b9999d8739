import { tip } from '../../core/tip.ts';
import type { Node } from '../../engine/node.ts';
import { Main } from '../../singletons.ts';
import { TechButton } from './techButton.ts';

/**
 * Messages appear over the opponent's field. There they cover neither the opponent's numbers nor the player's own half.
 */
const PLACE = { x: -200, startY: 300, rise: 60, width: 326 };

/** Shows a message during a match. */
export const showMessage = (text: string, timeScale?: number): void => tip(text, { ...PLACE, timeScale });

const ABOVE = { width: 360, away: 52 };
const BESIDE = { width: 220, away: 10 };
const RISE = 24;
/** Minimum distance from the edges of the screen. */
const EDGE = 8;

/** Shows a message about a button: above it or, for technologies, beside it, because those buttons are stacked. */
export function showMessageAt(button: Node, text: string, timeScale?: number): void {
  const { x, y } = Main.node.fromWorld(button.toWorld());
  const show = (left: number, middle: number, width: number) =>
    tip(text, { x: left, startY: middle - RISE, rise: RISE, width, timeScale });
  if (button instanceof TechButton) {
    show(x - (button.width + BESIDE.width) / 2 - BESIDE.away, y, BESIDE.width);
    return;
  }
  const maxX = (Main.node.width - ABOVE.width) / 2 - EDGE;
  show(Math.max(-maxX, Math.min(maxX, x)), y + button.height / 2 + ABOVE.away, ABOVE.width);
}
