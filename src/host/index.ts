import { runSafely } from '../engine/failures.ts';
import { bridgeAds } from './ads.ts';
import { findBridge, remindOfDesktop } from './bridge.ts';
import { channel } from './channel.ts';
import { headlessHost } from './headless.ts';
import type { Host } from './host.ts';
import { bridgeLifecycle, pageLifecycle } from './lifecycle.ts';
import { pageOverlay } from './page/overlay.ts';
import { pageServerTime } from './serverTime.ts';
import { bridgeSharing, pageSharing } from './sharing.ts';
import { bridgeStorage, pageStorage } from './storage.ts';
import { bridgeSystem, pageSystem } from './system.ts';

declare global {
  /** Defined in `public/renew.js`. */
  var renewPage: (() => Promise<void>) | undefined;
}

/** On every host the game runs in a web page. */
const restarts: Pick<Host, 'restart' | 'canRestart' | 'reloadForUpdate'> = {
  restart: () => location.reload(),
  canRestart: () =>
    fetch(location.href, { cache: 'no-store' }).then(
      ({ ok }) => ok,
      () => false,
    ),
  reloadForUpdate: async () => globalThis.renewPage?.(),
};

function findHost(): Host {
  const found = findBridge();
  if (found) {
    const { name, bridge } = found;
    const system = bridgeSystem(name, bridge);
    return {
      name,
      storage: bridgeStorage(name, bridge),
      lifecycle: bridgeLifecycle(bridge),
      system,
      sharing: bridgeSharing(name, bridge),
      overlay: pageOverlay,
      get startAds() {
        return bridgeAds(name, bridge, channel.ads);
      },
      askForDesktop: () => bridge.saveAppToDesktop?.({}),
      offerShortcutAtStart: () => runSafely(() => remindOfDesktop(bridge)),
      ...restarts,
    };
  }
  if (typeof document === 'undefined') return headlessHost();
  return {
    name: 'page',
    storage: pageStorage,
    lifecycle: pageLifecycle,
    system: pageSystem,
    sharing: pageSharing,
    overlay: pageOverlay,
    serverTime: pageServerTime,
    askForDesktop() {},
    offerShortcutAtStart() {},
    ...restarts,
  };
}

export let host: Host = findHost();

export function useHost(other: Host): void {
  host = other;
}
