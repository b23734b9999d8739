import type { StartAds } from './ads.ts';
import type { HostName } from './bridge.ts';
import type { Lifecycle } from './lifecycle.ts';
import type { Overlay } from './overlay.ts';
import type { Sharing } from './sharing.ts';
import type { TextStore } from './storage.ts';
import type { System } from './system.ts';

/** Everything that the game needs from the platform it runs on. */
export interface Host {
  readonly name: HostName | 'page' | 'headless';
  readonly storage: TextStore;
  readonly lifecycle: Lifecycle;
  readonly system: System;
  readonly sharing: Sharing;
  readonly overlay: Overlay;
  /** Starts the host's own ads. Where this exists, the game sells nothing. */
  readonly startAds?: StartAds;
  /**
   * Returns the current time of the server that the page comes from, in ms since 1970, or undefined if it doesn't
   * answer within `timeout` ms. Only web pages have such a server.
   */
  serverTime?(timeout: number): Promise<number | undefined>;
  /** Offers to add the game to the desktop, if the host supports it. */
  offerShortcut(): void;
  /** The same when the game starts, on hosts that know which players have done it. */
  offerShortcutAtStart(): void;
  /** Restarts the game. */
  restart(): void;
  /** Returns false if a restart would only lead to the browser's error page, because there is no connection. */
  canRestart(): Promise<boolean>;
  /** Reloads the page, at most once a minute, because an update may have removed files that the game still needs. */
  reloadForUpdate(): Promise<void>;
}
