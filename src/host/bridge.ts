/** What a mini-game host tells of its screen, in its own pixels. */
export interface BridgeSystem {
  platform?: string;
  windowWidth: number;
  windowHeight: number;
  screenWidth?: number;
  screenHeight?: number;
  safeArea?: { top: number; right: number; bottom: number; left: number };
}

interface Answers {
  success?(): void;
  fail?(): void;
}

export interface BridgeRecorder {
  start(options: { duration: number }): void;
  stop(): void;
  onStop(listener: (recording: { videoPath?: string }) => void): void;
}

export interface BridgeBanner {
  style: { left: number; top: number };
  show(): unknown;
  hide(): unknown;
  /** Its real size, once it has come. */
  onResize(listener: (size: { width: number; height: number }) => void): void;
  onError(listener: (error: unknown) => void): void;
}

export interface BridgeInsert {
  show(): unknown;
  onError(listener: (error: unknown) => void): void;
}

/** The object through which a mini-game host serves the game. Each host lacks some of these calls. */
export interface Bridge {
  getSystemInfoSync(): BridgeSystem;
  /** Toutiao. */
  getMenuButtonLayout?(): { top: number };

  /** Quick games pass a record, the others a plain key and text. */
  getStorageSync?(key: string | { key: string }): string | undefined;
  setStorageSync?(key: string | { key: string; value: string }, text?: string): void;

  onShow?(listener: (launch?: { query?: Record<string, string> }) => void): void;
  onHide?(listener: () => void): void;
  onAudioInterruptionBegin?(listener: () => void): void;
  onAudioInterruptionEnd?(listener: () => void): void;

  shareAppMessage?(message: Record<string, unknown> & Answers): void;
  downloadFile?(file: {
    url: string;
    success(answer: { statusCode: number; tempFilePath: string }): unknown;
    fail(): void;
  }): void;
  /** QQ. */
  saveAppToDesktop?(answers: Answers): void;
  /** Baidu: a bar with these words. */
  showAddToDesktopGuide?(guide: { type: 'bar'; content: string } & Answers): void;
  /** Quick games. */
  hasShortcutInstalled?(answers: { success(installed: boolean): void }): void;
  installShortcut?(answers: Answers): void;

  /** Baidu. */
  shareVideo?(video: Record<string, unknown> & Answers): void;
  /** Toutiao and Baidu. */
  getGameRecorderManager?(): BridgeRecorder;
  getVideoRecorderManager?(): BridgeRecorder;

  createBannerAd?(banner: {
    adUnitId: string;
    /** Seconds until the next one. */
    adIntervals: number;
    style: { left: number; top: number; width: number; height: number };
  }): BridgeBanner;
  createInterstitialAd?(insert: { adUnitId: string }): BridgeInsert;
}

/** Some hosts fail to answer: then it is a small screen. */
export function systemOf(bridge: Bridge): BridgeSystem {
  try {
    return bridge.getSystemInfoSync();
  } catch {
    return { windowWidth: 360, windowHeight: 640 };
  }
}

/** Each host has one of these ways, and knows who has taken it. */
export function remindOfDesktop(bridge: Bridge): void {
  bridge.showAddToDesktopGuide?.({ type: 'bar', content: '一键添加到我的桌面' });
  bridge.hasShortcutInstalled?.({ success: (installed) => installed || bridge.installShortcut?.({}) });
}

/**
 * Bridges by the global they stand under, in the order in which they count: several hosts also offer a "wx" to
 * ease porting.
 */
const GLOBALS = { quick: 'qg', swan: 'swan', tt: 'tt', qq: 'qq', bilibili: 'bl', wx: 'wx' } as const;

export type HostName = keyof typeof GLOBALS;

export function findBridge(page: object = globalThis): { name: HostName; bridge: Bridge } | undefined {
  for (const [name, key] of Object.entries(GLOBALS) as [HostName, string][]) {
    const bridge = (page as Record<string, Partial<Bridge> | undefined>)[key];
    // A web page may hold something else under such a short name.
    if (typeof bridge?.getSystemInfoSync === 'function') return { name, bridge: bridge as Bridge };
  }
}
