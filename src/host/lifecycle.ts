import type { Bridge } from './bridge.ts';

export type Query = Record<string, string>;

/** The game leaves the player's sight and comes back. Either may be told twice. */
export interface Lifecycle {
  /** With what the invitation carried through which the player came, where the host tells it. */
  onShow(listener: (query?: Query) => void): void;
  /** Also when the page closes: the last moment to save. */
  onHide(listener: () => void): void;
  /**
   * What the page's own address holds under these keys, if it holds them all. They leave it: whoever loads the page
   * anew does not come by the same invitation again.
   */
  takeQuery?(keys: readonly string[]): Query | undefined;
  /**
   * The way back out of the game, which a thumb at the edge of the screen takes by mistake, only tells the listener, until
   * the function that it gives back is called. One listener at a time.
   */
  onBack?(listener: () => void): () => void;
}

/** State of the entry in the page's history that a way back uses up in place of the page's own. */
const SPARE = 'spare';

export const pageLifecycle: Lifecycle = {
  onShow(listener) {
    document.addEventListener('visibilitychange', () => document.hidden || listener());
    // Back from the browser's history, where the page slept.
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
    const spare = () => {
      // A page that was loaded anew still has it.
      if (history.state !== SPARE) history.pushState(SPARE, '');
    };
    const back = () => {
      spare();
      listener();
    };
    spare();
    window.addEventListener('popstate', back);
    return () => {
      window.removeEventListener('popstate', back);
      // Left behind, it would be a way back that leads nowhere.
      if (history.state === SPARE) history.back();
    };
  },
};

/** A phone call that takes the speaker counts as leaving. */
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
