import type { StartAds } from './ads.ts';
import type { HostName } from './bridge.ts';
import type { Lifecycle } from './lifecycle.ts';
import type { Overlay } from './overlay.ts';
import type { Sharing } from './sharing.ts';
import type { TextStore } from './storage.ts';
import type { System } from './system.ts';

/** What the place where the game runs offers it. */
export interface Host {
  readonly name: HostName | 'page' | 'headless';
  readonly storage: TextStore;
  readonly lifecycle: Lifecycle;
  readonly system: System;
  readonly sharing: Sharing;
  readonly overlay: Overlay;
  /** Only where the game lives on the host's own advertising; it sells nothing there. */
  readonly startAds?: StartAds;
  /** Current time of the server that the page comes from, in ms since 1970. Only web pages have such a server. */
  serverTime?(): Promise<number | undefined>;
  /** Offers the player a way to the game from the desktop, where the host has one. */
  askForDesktop(): void;
  /** The same as the game begins, on hosts that remember who has taken it. */
  remindOfDesktop(): void;
  /** Starts the game anew. */
  restart(): void;
  /** False when nothing but the browser's word about a lost connection would come instead. */
  canRestart(): Promise<boolean>;
  /** Starts it anew by itself, where an update may have taken away what the game still needs; at most once a minute. */
  renew(): Promise<void>;
}
