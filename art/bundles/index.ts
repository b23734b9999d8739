import type { Bundle } from '../bundle.ts';
import { gameBundle } from './game.ts';
import { startBundle } from './start.ts';

/** Pictures of every asset bundle, drawn when called. */
export const BUNDLES: Record<string, () => Bundle> = { start: startBundle, game: gameBundle };
