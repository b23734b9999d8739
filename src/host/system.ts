import { type Bridge, type HostName, systemOf } from './bridge.ts';

export interface System {
  /** Some hosts forbid selling on Apple's devices. */
  readonly ios: boolean;
  /** What the upper edge of a screen so many units high must keep free. Asked anew each time: screens turn. */
  topInset(height: number): number;
  /** The same for the lower edge. */
  bottomInset(height: number): number;
}

/** How far notch, rounded corners and system bars reach in at one edge, in pixels of the page. */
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
    // iPads call themselves Macs, but Macs have no touch screen.
    return /iPhone|iPad|iPod/.test(userAgent) || (userAgent.includes('Macintosh') && maxTouchPoints > 1);
  },
  topInset: (height) => (height * cssInset('top')) / innerHeight,
  bottomInset: (height) => (height * cssInset('bottom')) / innerHeight,
};

interface Frame {
  /** In the host's pixels. */
  width: number;
  height: number;
  ios: boolean;
  /** Unknown on old hosts. */
  insets?: { top: number; bottom: number };
  /** Upper edge of a menu button that the host lays over the game. */
  menuTop?: number;
}

function frameOf(bridge: Bridge): Frame {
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

/** Quick games lay their own buttons over high screens: [from this height to width, units more]. */
const QUICK_GAME_BUTTONS = [
  [2.1, 65],
  [2.05, 58],
  [2, 50],
] as const;

function screenTop({ width, height, ios, insets, menuTop = 0 }: Frame, units: number): number {
  const ratio = height / width;
  // Shorter screens have no notch, only a status bar that hides.
  if (ratio < 1.9) return 0;
  // The safe area of iPhones ends well below the notch.
  if (ios) return ratio > 2 ? 50 : 0;
  if (insets) return (units * insets.top) / height;
  return (units * menuTop) / height / (ratio < 2 ? 2 : 1);
}

export const bridgeSystem = (name: HostName, bridge: Bridge): System => ({
  ios: frameOf(bridge).ios,
  topInset(units) {
    const frame = frameOf(bridge);
    const buttons = name === 'quick' && QUICK_GAME_BUTTONS.find(([ratio]) => frame.height / frame.width >= ratio);
    return screenTop(frame, units) + (buttons ? buttons[1] : 0);
  },
  bottomInset(units) {
    const { height, insets } = frameOf(bridge);
    return (units * (insets?.bottom ?? 0)) / height;
  },
});
