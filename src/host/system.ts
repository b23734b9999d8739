import { type Bridge, type HostName, systemOf } from './bridge.ts';

export interface System {
  /** An Apple device. Some hosts forbid purchases there. */
  readonly ios: boolean;
  /**
   * Returns the space to keep free at the top of a screen that is `height` units high. The result changes when the
   * device is rotated.
   */
  topInset(height: number): number;
  /** The same for the bottom. */
  bottomInset(height: number): number;
}

/** Returns how far the notch, rounded corners and system bars reach in at one edge, in CSS pixels. */
function cssInset(edge: 'top' | 'bottom'): number {
  const probe = document.createElement('div');
  probe.style.cssText = `position:fixed;visibility:hidden;height:env(safe-area-inset-${edge})`;
  document.body.append(probe);
  const inset = probe.offsetHeight;
  probe.remove();
  return inset;
}

export const pageSystem: System = {
  get ios() {
    const { userAgent, maxTouchPoints } = navigator;
    // iPads identify themselves as Macs, but Macs have no touch screen.
    return /iPhone|iPad|iPod/.test(userAgent) || (userAgent.includes('Macintosh') && maxTouchPoints > 1);
  },
  topInset: (height) => (height * cssInset('top')) / innerHeight,
  bottomInset: (height) => (height * cssInset('bottom')) / innerHeight,
};

/** The screen of a mini-game host. Lengths in the host's pixels. */
interface HostScreen {
  width: number;
  height: number;
  ios: boolean;
  /** Missing on old hosts. */
  insets?: { top: number; bottom: number };
  /** Upper edge of the menu button that the host shows over the game. */
  menuTop?: number;
}

function screenOf(bridge: Bridge): HostScreen {
  const system = systemOf(bridge);
  const height = system.screenHeight ?? system.windowHeight;
  const area = system.safeArea;
  return {
    width: system.screenWidth ?? system.windowWidth,
    height,
    ios: system.platform?.toLowerCase() === 'ios',
    insets: area && { top: area.top, bottom: height - area.bottom },
    menuTop: bridge.getMenuButtonLayout?.().top,
  };
}

/** Space for the buttons of quick games on tall screens: [minimum ratio of height to width, additional units]. */
const QUICK_GAME_BUTTONS = [
  [2.1, 65],
  [2.05, 58],
  [2, 50],
] as const;

function screenTop({ width, height, ios, insets, menuTop = 0 }: HostScreen, units: number): number {
  const ratio = height / width;
  // Shorter screens have no notch, only a status bar, which is hidden.
  if (ratio < 1.9) return 0;
  // Use a fixed value: the safe area of iPhones begins well below the notch.
  if (ios) return ratio > 2 ? 50 : 0;
  if (insets) return (units * insets.top) / height;
  return (units * menuTop) / height / (ratio < 2 ? 2 : 1);
}

export const bridgeSystem = (name: HostName, bridge: Bridge): System => ({
  ios: screenOf(bridge).ios,
  topInset(units) {
    const frame = screenOf(bridge);
    const buttons = name === 'quick' && QUICK_GAME_BUTTONS.find(([ratio]) => frame.height / frame.width >= ratio);
    return screenTop(frame, units) + (buttons ? buttons[1] : 0);
  },
  bottomInset(units) {
    const { height, insets } = screenOf(bridge);
    return (units * (insets?.bottom ?? 0)) / height;
  },
});
