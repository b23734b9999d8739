import type { Node } from '../../engine/node.ts';
import { showMessageAt } from './messages.ts';

/** Why something isn't possible: the text, and a factor for how long it stays. */
export type Refusal = readonly [text: string, timeScale?: number];

export const showRefusal = ([text, timeScale]: Refusal, button: Node): void => showMessageAt(button, text, timeScale);
