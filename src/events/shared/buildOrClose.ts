import { showLoadError } from '../../core/tip.ts';
import { reportError } from '../../engine/failures.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';

/**
 * Builds a part of a window. If that fails, closes the window with an error message instead of showing it half-built.
 */
export function buildOrClose<T>(window: GameWindow, create: () => T): T | undefined {
  try {
    return create();
  } catch (error) {
    window.close();
    showLoadError();
    reportError(error);
    return undefined;
  }
}
