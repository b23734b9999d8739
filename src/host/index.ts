import { runSafely } from '../engine/failures.ts';
import { bridgeAds } from './ads.ts';
import { findBridge, offerShortcut } from './bridge.ts';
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
  /** Defined in `public/reloadForUpdate.js`. */
  var reloadForUpdate: (() => Promise<void>) | undefined;
}

/** These work in the same way on every host, because the game always runs in a web page. */
const reloading: Pick<Host, 'restart' | 'canRestart' | 'reloadForUpdate'> = {
  restart: () => location.reload(),
  canRestart: () =>
    fetch(location.href, { cache: 'no-store' }).then(
      ({ ok }) => ok,
      () => false,
    ),
  reloadForUpdate: async () => globalThis.reloadForUpdate?.(),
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
      offerShortcut: () => bridge.saveAppToDesktop?.({}),
      offerShortcutAtStart: () => runSafely(() => offerShortcut(bridge)),
      ...reloading,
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
    offerShortcut() {},
    offerShortcutAtStart() {},
    ...reloading,
  };
}

export let host: Host = findHost();

/** Replaces the host. For tests and sample screens. */
export function useHost(other: Host): void {
  host = other;
}
