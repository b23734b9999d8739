import { tellBroken } from '../../core/tip.ts';
import { failed } from '../../engine/failures.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';

/** A page that can't be built closes its window: nobody stands before half of one. */
export function build<T>(window: GameWindow, page: () => T): T | undefined {
  try {
    return page();
  } catch (error) {
    window.close();
    tellBroken();
    failed(error);
    return undefined;
  }
}
