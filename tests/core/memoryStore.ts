import { toBase64 } from '../../src/core/encoding.ts';
import { startPlayerInfo } from '../../src/core/playerInfo.ts';

/** Returns the texts with which the storage holds these records. */
export const storedTexts = (records: Record<string, unknown>): [string, string][] =>
  Object.entries(records).map(([key, record]) => [
    key,
    key === 'version' ? JSON.stringify(record) : toBase64(JSON.stringify(record)),
  ]);

/** Creates a store whose storage can be full, and whose ticks are run by the test. */
export function memoryStore(texts: Map<string, string> | [string, string][] = []) {
  const storage = texts instanceof Map ? texts : new Map(texts);
  const written: string[] = [];
  const notices: string[] = [];
  const logs: string[] = [];
  /** Number of texts that can still be written. */
  let freeWrites = Number.POSITIVE_INFINITY;
  const tickEndActions: (() => void)[] = [];
  let leave = () => {};
  const info = startPlayerInfo({
    storage: {
      get: (key) => storage.get(key),
      set(key, text) {
        if (text && freeWrites-- <= 0) throw new Error(`storage full: ${text}`);
        storage.set(key, text);
        written.push(key);
      },
    },
    ticking: () => true,
    atTickEnd: (action) => tickEndActions.push(action),
    whenLeaving: (action) => {
      leave = action;
    },
    onWriteFailed: () => notices.push('refused'),
    onTakenOver: () => notices.push('taken over'),
    log: (message) => logs.push(message),
  });
  return {
    info,
    storage,
    /** Keys in the order in which they were written. */
    written,
    logs,
    /** Messages for the player. */
    notices,
    allowWrites(count = Number.POSITIVE_INFINITY) {
      freeWrites = count;
    },
    leave: () => leave(),
    tick(action: () => void = () => {}) {
      action();
      for (const ending of tickEndActions.splice(0)) ending();
    },
  };
}
