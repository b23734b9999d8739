import { ownsStarCannon } from './board/rules/board.ts';
import { isNear } from './core/features.ts';
import { resManager } from './core/resManager.ts';
import { vipShows } from './core/vip.ts';
import { PlayerInfo } from './singletons.ts';

const hasStars = () => ownsStarCannon(PlayerInfo.boxData);

/**
 * Pictures that are there before a room opens, in the order in which they come, and who needs them first: the graphics
 * card holds nothing for rooms that are still far away.
 */
const NEEDED: Readonly<Record<string, () => boolean>> = {
  modes: () => isNear('runes') || hasStars(),
  growth: () => isNear('strengthening') || hasStars(),
  store: () => isNear('store') || vipShows(),
  matchSigns: () => isNear('store'),
};

/** The pictures of windows, what the battle still lacks, then those of rooms: one by one, none holds up the other. */
export async function fetchPictures(): Promise<void> {
  await resManager.bundle('shared');
  await resManager.bundles.game?.rest?.().catch(() => {});
  for (const [name, needed] of Object.entries(NEEDED)) if (needed()) await resManager.bundle(name);
}
