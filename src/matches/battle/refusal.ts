import { Main } from '../../singletons.ts';

/** Why something can't be: the words, the height in which they come, and how much slower than usual. */
export type Refusal = readonly [text: string, startY: number, slow?: number];

export const refuse = ([text, startY, slow]: Refusal): void => Main.showFlowTip(text, undefined, startY, 200, slow);
