import { ownsStarCannon } from './board/rules/board.ts';
import { isNear } from './core/features.ts';
import { resManager } from './core/resManager.ts';
import { vipShows } from './core/vip.ts';
import type { Node } from './engine/node.ts';
import { PlayerInfo } from './singletons.ts';
import { follow } from './ui/follow.ts';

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

const needed = (): string[] => Object.keys(NEEDED).filter((name) => NEEDED[name]());

/** The pictures of windows, what the battle still lacks, then those of rooms: one by one, none holds up the other. */
async function fetchPictures(): Promise<void> {
  await resManager.bundle('shared');
  await resManager.bundles.game?.rest?.().catch(() => {});
  for (const name of needed()) await resManager.bundle(name);
}

/** Whatever the player reaches or merges: what a room needs is on its way before he can open it. */
export const keepPictures = (node: Node): void => follow(node, () => needed().join(), fetchPictures);
