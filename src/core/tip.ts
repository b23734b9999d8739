import { Main } from '../singletons.ts';

/** Tells the player something in passing, where the game usually speaks. */
export const tip = (text: string, timeScale?: number): void => Main.showFlowTip(text, undefined, -200, 200, timeScale);
