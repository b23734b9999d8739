import { Main } from '../singletons.ts';

/** Shows a short message at the usual height. */
export const tip = (text: string, timeScale?: number): void => Main.showFlowTip(text, undefined, -200, 200, timeScale);

/** Shows a short message higher up, where it doesn't cover the buttons at the bottom of a page. */
export const pageTip = (text: string, timeScale?: number, width?: number): void =>
  Main.showFlowTip(text, undefined, -100, 200, timeScale, width);

/** Tells the player that a page could not be built. */
export const showLoadError = (): void => tip('页面加载出错，请尝试重启');
