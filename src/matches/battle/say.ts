import { Main } from '../../singletons.ts';

/** What there is to tell while both fight passes over the opponent's half: one's own must be seen. */
export const say = (text: string, timeScale?: number): void => Main.showFlowTip(text, undefined, 270, 90, timeScale);
