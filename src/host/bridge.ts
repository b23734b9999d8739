/** What a mini-game host reports about its screen, in its own pixels. */
interface BridgeSystem {
  platform?: string;
  windowWidth: number;
  windowHeight: number;
  screenWidth?: number;
  screenHeight?: number;
  safeArea?: { top: number; right: number; bottom: number; left: number };
}

interface Callbacks {
  success?(): void;
  fail?(): void;
}

interface BridgeRecorder {
  start(options: { duration: number }): void;
  stop(): void;
  onStop(listener: (recording: { videoPath?: string }) => void): void;
}

export interface BridgeBanner {
  style: { left: number; top: number };
  show(): unknown;
  hide(): unknown;
  /** Reports the real size of the banner, once it is loaded. */
  onResize(listener: (size: { width: number; height: number }) => void): void;
  onError(listener: (error: unknown) => void): void;
}

export interface BridgeInterstitial {
  show(): unknown;
  onError(listener: (error: unknown) => void): void;
}

/** The object that a mini-game host provides for the game. Each host lacks some of these methods. */
export interface Bridge {
  getSystemInfoSync(): BridgeSystem;
  /** Only on Toutiao. */
  getMenuButtonLayout?(): { top: number };

  /** Quick games pass an object; the others pass key and text. */
  getStorageSync?(key: string | { key: string }): string | undefined;
  setStorageSync?(key: string | { key: string; value: string }, text?: string): void;

  onShow?(listener: (launch?: { query?: Record<string, string> }) => void): void;
  onHide?(listener: () => void): void;
  onAudioInterruptionBegin?(listener: () => void): void;
  onAudioInterruptionEnd?(listener: () => void): void;

  shareAppMessage?(message: Record<string, unknown> & Callbacks): void;
  downloadFile?(file: {
    url: string;
    success(answer: { statusCode: number; tempFilePath: string }): unknown;
    fail(): void;
  }): void;
  /** Only on QQ. */
  saveAppToDesktop?(answers: Callbacks): void;
  /** Only on Baidu: shows a bar with this text. */
  showAddToDesktopGuide?(guide: { type: 'bar'; content: string } & Callbacks): void;
  /** Only in quick games. */
  hasShortcutInstalled?(answers: { success(installed: boolean): void }): void;
  installShortcut?(answers: Callbacks): void;

  /** Only on Baidu. */
  shareVideo?(video: Record<string, unknown> & Callbacks): void;
  /** On Toutiao and Baidu. */
  getGameRecorderManager?(): BridgeRecorder;
  getVideoRecorderManager?(): BridgeRecorder;

  createBannerAd?(banner: {
    adUnitId: string;
    /** Seconds until the next ad appears in it. */
    adIntervals: number;
    style: { left: number; top: number; width: number; height: number };
  }): BridgeBanner;
  createInterstitialAd?(insert: { adUnitId: string }): BridgeInterstitial;
}

/** Returns the screen data of the host. Some hosts fail here; then it assumes a small screen. */
export function systemOf(bridge: Bridge): BridgeSystem {
  try {
    return bridge.getSystemInfoSync();
  } catch {
    return { windowWidth: 360, windowHeight: 640 };
  }
}

/** Offers to add the game to the desktop. Each host has one of these methods, and knows which players have done it. */
export function offerShortcut(bridge: Bridge): void {
  bridge.showAddToDesktopGuide?.({ type: 'bar', content: '一键添加到我的桌面' });
  bridge.hasShortcutInstalled?.({ success: (installed) => installed || bridge.installShortcut?.({}) });
}

/**
 * Global variables that contain the bridges. Their order matters: several hosts also provide a "wx" to make porting
 * easier.
 */
const GLOBAL_NAMES = { quick: 'qg', swan: 'swan', tt: 'tt', qq: 'qq', bilibili: 'bl', wx: 'wx' } as const;

export type HostName = keyof typeof GLOBAL_NAMES;

/** Returns the bridge of the host, or undefined in a normal web page. */
export function findBridge(page: object = globalThis): { name: HostName; bridge: Bridge } | undefined {
  for (const [name, key] of Object.entries(GLOBAL_NAMES) as [HostName, string][]) {
    const bridge = (page as Record<string, Partial<Bridge> | undefined>)[key];
    // A web page may use such a short name for something else.
    if (typeof bridge?.getSystemInfoSync === 'function') return { name, bridge: bridge as Bridge };
  }
}
