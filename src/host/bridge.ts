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
  /** QQ. */
  saveAppToDesktop?(answers: Answers): void;

  /** Baidu. */
  shareVideo?(video: Record<string, unknown> & Answers): void;
  /** Toutiao and Baidu. */
  getGameRecorderManager?(): BridgeRecorder;
  getVideoRecorderManager?(): BridgeRecorder;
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
