import type { GameApi } from '../../src/contracts/battlePage.ts';
import type { NetApi } from '../../src/contracts/services.ts';
import type { MainApi } from '../../src/contracts/shell.ts';
import { useRandom } from '../../src/core/chance.ts';
import { createGlobal } from '../../src/core/global.ts';
import { useNow } from '../../src/core/now.ts';
import { startPlayerInfo } from '../../src/core/playerInfo.ts';
import * as tables from '../../src/shell/tables.ts';
import { publish, unpublishAll } from '../../src/singletons.ts';

/** Creates a new player with `Global` and the tables, but without screens. Short messages are collected in `tips`. */
export function newWorld(at = new Date(2026, 5, 10, 12).getTime()) {
  const world = { now: at, storage: new Map<string, string>(), tips: [] as string[] };
  unpublishAll();
  // The clock reads `world.now` at each call, so a test moves time by assigning to it.
  useNow(() => world.now);
  useRandom();
  startPlayerInfo({
    storage: { get: (key) => world.storage.get(key), set: (key, text) => void world.storage.set(key, text) },
    ticking: () => true,
    // Runs at once instead of at the end of a tick, so a save is in `world.storage` when the call
    // returns.
    atTickEnd: (action) => action(),
    whenLeaving: () => {},
  }).startSaving();
  publish('Global', createGlobal());
  publish('Net', { errorReport: () => {} } as unknown as NetApi);
  publish('Main', {
    ...tables,
    showFlowTip: (text: string) => world.tips.push(text),
  } as unknown as MainApi);
  publish('game', {
    updateCreazy: () => {},
  } as unknown as GameApi);
  return world;
}
