import type { Bridge, HostName } from './bridge.ts';

export interface SystemInfo {
  /** What the game fills, in the host's pixels. */
  width: number;
  height: number;
  ios: boolean;
  /** How far notch, rounded corners and system bars reach in; unknown on old hosts. */
  safeArea?: { top: number; right: number; bottom: number; left: number };
  /** Upper edge of a menu button that the host lays over the game. */
  menuTop?: number;
}

export interface System {
  /** Read anew each time: screens turn. */
  info(): SystemInfo;
  /** What the upper edge of a screen so many units high must keep free. */
  topInset(height: number): number;
}

function cssInsets(): Required<SystemInfo>['safeArea'] {
  const probe = document.createElement('div');
  probe.style.cssText =
    'position:fixed;visibility:hidden;padding:env(safe-area-inset-top) env(safe-area-inset-right) env(safe-area-inset-bottom) env(safe-area-inset-left)';
  document.body.append(probe);
  const style = getComputedStyle(probe);
  const inset = (side: 'Top' | 'Right' | 'Bottom' | 'Left') => Number.parseFloat(style[`padding${side}`]) || 0;
  const insets = { top: inset('Top'), right: inset('Right'), bottom: inset('Bottom'), left: inset('Left') };
  probe.remove();
  return insets;
}

/** iPads call themselves Macs, but Macs have no touch screen. */
const isIos = (): boolean =>
  /iPhone|iPad|iPod/.test(navigator.userAgent) ||
  (navigator.userAgent.includes('Macintosh') && navigator.maxTouchPoints > 1);

export const pageSystem: System = {
  info: () => ({ width: innerWidth, height: innerHeight, ios: isIos(), safeArea: cssInsets() }),
  topInset: (height) => (height * cssInsets().top) / innerHeight,
};

function bridgeInfo(bridge: Bridge): SystemInfo {
  try {
    const system = bridge.getSystemInfoSync();
    const width = system.screenWidth ?? system.windowWidth;
    const height = system.screenHeight ?? system.windowHeight;
    const area = system.safeArea;
    return {
      width,
      height,
      ios: system.platform?.toLowerCase() === 'ios',
      safeArea: area && { top: area.top, right: width - area.right, bottom: height - area.bottom, left: area.left },
      menuTop: bridge.getMenuButtonLayout?.().top,
    };
  } catch {
    return { width: 360, height: 640, ios: false };
  }
}

/** Quick games lay their own buttons over high screens: [from this height to width, units more]. */
const QUICK_GAME_BUTTONS = [
  [2.1, 65],
  [2.05, 58],
  [2, 50],
] as const;

function screenTop({ width, height, ios, safeArea, menuTop = 0 }: SystemInfo, units: number): number {
  const ratio = height / width;
  // Shorter screens have no notch, only a status bar that hides.
  if (ratio < 1.9) return 0;
  // The safe area of iPhones ends well below the notch.
  if (ios) return ratio > 2 ? 50 : 0;
  if (safeArea) return (units * safeArea.top) / height;
  return (units * menuTop) / height / (ratio < 2 ? 2 : 1);
}

export const bridgeSystem = (name: HostName, bridge: Bridge): System => ({
  info: () => bridgeInfo(bridge),
  topInset(height) {
    const info = bridgeInfo(bridge);
    const buttons = name === 'quick' && QUICK_GAME_BUTTONS.find(([ratio]) => info.height / info.width >= ratio);
    return screenTop(info, height) + (buttons ? buttons[1] : 0);
  },
});
