import { toBase64 } from '../../src/core/encoding.ts';
import { startStore } from '../../src/core/playerInfo.ts';

/** What the storage holds for records given by key. */
export const storedTexts = (records: Record<string, unknown>): [string, string][] =>
  Object.entries(records).map(([key, record]) => [
    key,
    key === 'version' ? JSON.stringify(record) : toBase64(JSON.stringify(record)),
  ]);

/** A store over a storage that a test can fill up, with ticks that a test can run. */
export function memoryStore(texts: Iterable<[string, string]> = []) {
  const storage = new Map(texts);
  const written: string[] = [];
  const logs: string[] = [];
  let room = true;
  let inTick = false;
  const endings: (() => void)[] = [];
  let leave = () => {};
  const info = startStore({
    storage: {
      get: (key) => storage.get(key),
      set(key, text) {
        if (!room) throw new Error(`no room for ${text}`);
        storage.set(key, text);
        written.push(key);
      },
    },
    ticking: () => inTick,
    atTickEnd: (action) => endings.push(action),
    whenLeaving: (action) => {
      leave = action;
    },
    log: (message) => logs.push(message),
  });
  return {
    info,
    storage,
    /** Keys in the order of their writes. */
    written,
    logs,
    hasRoom(yes: boolean) {
      room = yes;
    },
    leave: () => leave(),
    tick(action: () => void) {
      inTick = true;
      action();
      inTick = false;
      for (const ending of endings.splice(0)) ending();
    },
  };
}
