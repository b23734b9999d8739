import type { Node } from '../../engine/node.ts';
import { Main } from '../../singletons.ts';
import { TechButton } from './techButton.ts';

/** Over the opponent's field. Beside it stand his numbers, and one's own half must be seen. */
const NEWS = { x: -200, y: 360, width: 326 };

/** What there is to tell while both fight. */
export const say = (text: string, timeScale?: number): void =>
  Main.showFlowTip(text, undefined, NEWS.y - 60, 60, timeScale, NEWS.width, NEWS.x);

const ABOVE = { width: 360, away: 52 };
const BESIDE = { width: 220, away: 10 };
const RISE = 24;
/** Keeps clear of the screen's edges. */
const EDGE = 8;

/** What there is to tell of a button stands above it; beside it, where buttons stand above each other. */
export function sayBy(button: Node, text: string, timeScale?: number): void {
  const { x, y } = Main.node.fromWorld(button.toWorld());
  const show = (left: number, middle: number, width: number) =>
    Main.showFlowTip(text, undefined, middle - RISE, RISE, timeScale, width, left);
  if (button instanceof TechButton) {
    show(x - (button.width + BESIDE.width) / 2 - BESIDE.away, y, BESIDE.width);
    return;
  }
  const room = (Main.node.width - ABOVE.width) / 2 - EDGE;
  show(Math.max(-room, Math.min(room, x)), y + button.height / 2 + ABOVE.away, ABOVE.width);
}
