import { findBridge, type HostName } from './bridge.ts';
import { headlessHost } from './headless.ts';
import { bridgeLifecycle, type Lifecycle, pageLifecycle } from './lifecycle.ts';
import type { Overlay } from './overlay.ts';
import { pageOverlay } from './page/overlay.ts';
import { bridgeSharing, pageSharing, type Sharing } from './sharing.ts';
import { bridgeStorage, pageStorage, type TextStore } from './storage.ts';
import { bridgeSystem, pageSystem, type System } from './system.ts';

/** What the place where the game runs offers it. */
export interface Host {
  readonly name: HostName | 'page' | 'headless';
  readonly storage: TextStore;
  readonly lifecycle: Lifecycle;
  readonly system: System;
  readonly sharing: Sharing;
  readonly overlay: Overlay;
}

function findHost(): Host {
  const found = findBridge();
  if (found) {
    const { name, bridge } = found;
    return {
      name,
      storage: bridgeStorage(name, bridge),
      lifecycle: bridgeLifecycle(bridge),
      system: bridgeSystem(name, bridge),
      sharing: bridgeSharing(name, bridge),
      overlay: pageOverlay(),
    };
  }
  if (typeof document === 'undefined') return headlessHost();
  return {
    name: 'page',
    storage: pageStorage,
    lifecycle: pageLifecycle(),
    system: pageSystem,
    sharing: pageSharing(),
    overlay: pageOverlay(),
  };
}

export let host: Host = findHost();

export function useHost(other: Host): void {
  host = other;
}
