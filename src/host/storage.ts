import type { Bridge, HostName } from './bridge.ts';

/** Texts by key. Both may throw: for want of room, or of the player's permission. */
export interface TextStore {
  get(key: string): string | null | undefined;
  set(key: string, text: string): void;
  /** Asks the browser not to clear them away when it needs room. */
  keep?(): void;
}

export const pageStorage: TextStore = {
  get: (key) => localStorage.getItem(key),
  set: (key, text) => localStorage.setItem(key, text),
  // Only pages that came by a safe connection may ask.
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
