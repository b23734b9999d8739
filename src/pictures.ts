import { ownsStarCannon } from './battlePage/rules/board.ts';
import { isNear } from './core/features.ts';
import { resManager } from './core/resManager.ts';
import { isVipShown } from './core/vip.ts';
import type { Node } from './engine/node.ts';
import { PlayerInfo } from './singletons.ts';
import { watchRecords } from './ui/watchRecords.ts';

const hasStarCannon = () => ownsStarCannon(PlayerInfo.boxData);

/**
 * Picture bundles that are loaded before their features open, in this order, and the condition for each. All others are
 * loaded when a window needs them, to save graphics memory.
 */
const PRELOADED: Readonly<Record<string, () => boolean>> = {
  modes: () => isNear('runes') || hasStarCannon(),
  growth: () => isNear('strengthening') || hasStarCannon(),
  store: () => isNear('store') || isVipShown(),
  matchSigns: () => isNear('store'),
};

const neededBundles = (): string[] => Object.keys(PRELOADED).filter((name) => PRELOADED[name]());

/**
 * Loads the pictures that most windows share, then the remaining ones of the battle, then those of features. If some
 * can't be loaded, the next ones follow anyway.
 */
async function loadPictures(): Promise<void> {
  await resManager.bundle('shared');
  await resManager.bundles.game?.loadLatePages?.().catch(() => {});
  for (const name of neededBundles()) await resManager.bundle(name);
}

/** Loads the pictures of each feature before the player can open it. */
export const preloadPictures = (node: Node): void => watchRecords(node, () => neededBundles().join(), loadPictures);
