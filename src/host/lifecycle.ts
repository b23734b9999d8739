import type { Bridge } from './bridge.ts';

export type Query = Record<string, string>;

/** Reports when the game goes to the background and when it returns. Each event may be reported twice. */
export interface Lifecycle {
  /** `query` has the parameters of the invitation that the player has followed, if the host reports them. */
  onShow(listener: (query?: Query) => void): void;
  /** Also called when the page closes. It is the last chance to save. */
  onHide(listener: () => void): void;
  /**
   * Returns these parameters of the page's URL if all of them exist, and removes them from the URL, so that a reload
   * doesn't use the same invitation again.
   */
  takeQuery?(keys: readonly string[]): Query | undefined;
  /**
   * Catches the browser's back gesture, which players often make by mistake at the edge of the screen: it then calls
   * the listener instead of leaving the game. Call the returned function to remove the listener. There can only be one.
   */
  onBack?(listener: () => void): () => void;
}

/** Marks an additional entry in the browser's history. Going back uses up this entry instead of leaving the page. */
const EXTRA_ENTRY = 'spare';

export const pageLifecycle: Lifecycle = {
  onShow(listener) {
    document.addEventListener('visibilitychange', () => document.hidden || listener());
    // The browser has restored the page from its back/forward cache.
    window.addEventListener('pageshow', (event) => event.persisted && listener());
  },
  onHide(listener) {
    document.addEventListener('visibilitychange', () => document.hidden && listener());
    window.addEventListener('pagehide', () => listener());
  },
  takeQuery(keys) {
    const url = new URL(location.href);
    const { searchParams } = url;
    if (!keys.every((key) => searchParams.has(key))) return undefined;
    const query = Object.fromEntries(keys.map((key) => [key, searchParams.get(key)!]));
    for (const key of keys) searchParams.delete(key);
    history.replaceState(history.state, '', url);
    return query;
  },
  onBack(listener) {
    const addEntry = () => {
      // After a reload, the additional entry still exists.
      if (history.state !== EXTRA_ENTRY) history.pushState(EXTRA_ENTRY, '');
    };
    const back = () => {
      addEntry();
      listener();
    };
    addEntry();
    window.addEventListener('popstate', back);
    return () => {
      window.removeEventListener('popstate', back);
      // Remove the additional entry. Otherwise the player would have to go back twice.
      if (history.state === EXTRA_ENTRY) history.back();
    };
  },
};

/** A phone call that takes over the sound counts as going to the background. */
export const bridgeLifecycle = (bridge: Bridge): Lifecycle => ({
  onShow(listener) {
    bridge.onShow?.((launch) => listener(launch?.query));
    bridge.onAudioInterruptionEnd?.(() => listener());
  },
  onHide(listener) {
    bridge.onHide?.(listener);
    bridge.onAudioInterruptionBegin?.(listener);
  },
});
