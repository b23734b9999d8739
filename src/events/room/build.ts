import { showLoadError } from '../../core/tip.ts';
import { reportError } from '../../engine/failures.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';

/** Builds a page of a window. If that fails, closes the window and tells the player, instead of showing half a page. */
export function build<T>(window: GameWindow, page: () => T): T | undefined {
  try {
    return page();
  } catch (error) {
    window.close();
    showLoadError();
    reportError(error);
    return undefined;
  }
}
