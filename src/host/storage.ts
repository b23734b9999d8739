import type { Bridge, HostName } from './bridge.ts';

/** Stores texts by key. Both methods can throw: if the storage is full, or if the browser doesn't allow it. */
export interface TextStore {
  get(key: string): string | null | undefined;
  set(key: string, text: string): void;
  /** Asks the browser not to delete the data when it needs space. */
  keep?(): void;
}

export const pageStorage: TextStore = {
  get: (key) => localStorage.getItem(key),
  set: (key, text) => localStorage.setItem(key, text),
  // The browser only offers this on secure pages.
  keep: () => void navigator.storage?.persist().catch(() => {}),
};

export function bridgeStorage(name: HostName, bridge: Bridge): TextStore {
  if (!bridge.getStorageSync || !bridge.setStorageSync) return pageStorage;
  if (name === 'quick') {
    return {
      get: (key) => bridge.getStorageSync!({ key }),
      set: (key, value) => bridge.setStorageSync!({ key, value }),
    };
  }
  return {
    get: (key) => bridge.getStorageSync!(key),
    set: (key, text) => bridge.setStorageSync!(key, text),
  };
}
