import { Main } from '../singletons.ts';

export interface TipOptions {
  /** Text colour. Default: white. */
  colour?: number;
  /** Height at which the message appears, measured from the centre of the screen. */
  startY?: number;
  /** Distance by which the message rises. */
  rise?: number;
  /** Factor for the time that the message moves and stays. */
  timeScale?: number;
  /** Minimum width of the background. */
  width?: number;
  /** Centre of a message at the side. Such a message has exactly the given `width`. */
  x?: number;
}

/** Shows a short message that rises and fades, by default at the usual height. */
export function tip(text: string, options: TipOptions = {}): void {
  const { colour, startY = -200, rise = 200, timeScale, width, x } = options;
  Main.showFlowTip(text, colour, startY, rise, timeScale, width, x);
}

/** Shows a short message higher up, where it doesn't cover the buttons at the bottom of a page. */
export const pageTip = (text: string, options?: TipOptions): void => tip(text, { startY: -100, ...options });

/** Tells the player that a page could not be built. */
export const showLoadError = (): void => tip('页面加载出错，请尝试重启');
