import type { StartAds } from './ads.ts';
import type { Host } from './host.ts';
import type { Query } from './lifecycle.ts';
import type { VideoOutcome } from './overlay.ts';
import type { ShareMessage } from './sharing.ts';

export interface HeadlessHost extends Host {
  readonly texts: Map<string, string>;
  /** Result of the next videos. */
  video: VideoOutcome;
  startAds?: StartAds;
  readonly toasts: string[];
  readonly shared: ShareMessage[];
  restarts: number;
  renewals: number;
  online: boolean;
  show(query?: Query): void;
  hide(): void;
  /** Listener for the way back, while there is one. */
  back?: () => void;
}

/** A host without a screen, which tests control by hand. */
export function headlessHost(texts = new Map<string, string>()): HeadlessHost {
  const shows: ((query?: Query) => void)[] = [];
  const hides: (() => void)[] = [];
  const it: HeadlessHost = {
    name: 'headless',
    texts,
    video: 'success',
    toasts: [],
    shared: [],
    restarts: 0,
    renewals: 0,
    online: true,
    askForDesktop() {},
    offerShortcutAtStart() {},
    restart() {
      it.restarts++;
    },
    async reloadForUpdate() {
      it.renewals++;
    },
    canRestart: async () => it.online,
    storage: {
      get: (key) => texts.get(key),
      set: (key, text) => texts.set(key, text),
    },
    lifecycle: {
      onShow: (listener) => shows.push(listener),
      onHide: (listener) => hides.push(listener),
      onBack(listener) {
        it.back = listener;
        return () => {
          it.back = undefined;
        };
      },
    },
    system: { ios: false, topInset: () => 0, bottomInset: () => 0 },
    sharing: {
      share(message, done) {
        it.shared.push(message);
        done('sent');
      },
    },
    overlay: {
      playVideo: (done) => done(it.video),
      toast: (text) => it.toasts.push(text),
    },
    show(query) {
      for (const listener of shows) listener(query);
    },
    hide() {
      for (const listener of hides) listener();
    },
  };
  return it;
}
