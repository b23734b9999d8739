import type { EventName } from '../../data/events.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';

export function activityPage(_first: EventName): GameWindow | undefined {
  return undefined;
}
