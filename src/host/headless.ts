import type { StartAds } from './ads.ts';
import type { Host } from './host.ts';
import type { Query } from './lifecycle.ts';
import type { VideoOutcome } from './overlay.ts';
import type { ShareMessage } from './sharing.ts';

interface HeadlessHost extends Host {
  readonly texts: Map<string, string>;
  /** Result of the next videos. */
  video: VideoOutcome;
  startAds?: StartAds;
  readonly toasts: string[];
  /** Text of the notice that is shown at the moment. */
  notice?: string;
  readonly shared: ShareMessage[];
  /** How often the game was restarted, and how often reloaded because of an update. */
  restarts: number;
  reloads: number;
  online: boolean;
  show(query?: Query): void;
  hide(): void;
  /** Listener for the back gesture, while there is one. */
  back?: () => void;
}

/** Creates a host without a screen, which tests control by hand. */
export function headlessHost(texts = new Map<string, string>()): HeadlessHost {
  const shows: ((query?: Query) => void)[] = [];
  const hides: (() => void)[] = [];
  const host: HeadlessHost = {
    name: 'headless',
    texts,
    video: 'success',
    toasts: [],
    shared: [],
    restarts: 0,
    reloads: 0,
    online: true,
    offerShortcut() {},
    offerShortcutAtStart() {},
    restart() {
      host.restarts++;
    },
    async reloadForUpdate() {
      host.reloads++;
    },
    canRestart: async () => host.online,
    storage: {
      get: (key) => texts.get(key),
      set: (key, text) => texts.set(key, text),
    },
    lifecycle: {
      onShow: (listener) => shows.push(listener),
      onHide: (listener) => hides.push(listener),
      onBack(listener) {
        host.back = listener;
        return () => {
          host.back = undefined;
        };
      },
    },
    system: { ios: false, topInset: () => 0, bottomInset: () => 0 },
    sharing: {
      share(message, done) {
        host.shared.push(message);
        done('sent');
      },
    },
    overlay: {
      playVideo: (done) => done(host.video),
      toast: (text) => host.toasts.push(text),
      showNotice(text) {
        host.notice = text;
        return () => {
          host.notice = undefined;
        };
      },
    },
    show(query) {
      for (const listener of shows) listener(query);
    },
    hide() {
      for (const listener of hides) listener();
    },
  };
  return host;
}
