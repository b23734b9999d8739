import { Main } from '../singletons.ts';

/** Tells the player something in passing, where the game usually speaks. */
export const tip = (text: string, timeScale?: number): void => Main.showFlowTip(text, undefined, -200, 200, timeScale);

/** The same from farther up, clear of the buttons below a page. */
export const pageTip = (text: string, timeScale?: number, width?: number): void =>
  Main.showFlowTip(text, undefined, -100, 200, timeScale, width);

/** A page could not be built. */
export const tellBroken = (): void => tip('页面加载出错，请尝试重启');
