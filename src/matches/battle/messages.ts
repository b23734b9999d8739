import type { Node } from '../../engine/node.ts';
import { Main } from '../../singletons.ts';
import { TechButton } from './techButton.ts';

/**
 * Messages appear over the opponent's field. There they cover neither the opponent's numbers nor the player's own half.
 */
const MESSAGES = { x: -200, y: 360, width: 326 };

/** Shows a message during a match. */
export const showMessage = (text: string, timeScale?: number): void =>
  Main.showFlowTip(text, undefined, MESSAGES.y - 60, 60, timeScale, MESSAGES.width, MESSAGES.x);

const ABOVE = { width: 360, away: 52 };
const BESIDE = { width: 220, away: 10 };
const RISE = 24;
/** Minimum distance from the edges of the screen. */
const EDGE = 8;

/** Shows a message about a button: above it or, for technologies, beside it, because those buttons are stacked. */
export function showMessageAt(button: Node, text: string, timeScale?: number): void {
  const { x, y } = Main.node.fromWorld(button.toWorld());
  const show = (left: number, middle: number, width: number) =>
    Main.showFlowTip(text, undefined, middle - RISE, RISE, timeScale, width, left);
  if (button instanceof TechButton) {
    show(x - (button.width + BESIDE.width) / 2 - BESIDE.away, y, BESIDE.width);
    return;
  }
  const maxX = (Main.node.width - ABOVE.width) / 2 - EDGE;
  show(Math.max(-maxX, Math.min(maxX, x)), y + button.height / 2 + ABOVE.away, ABOVE.width);
}
