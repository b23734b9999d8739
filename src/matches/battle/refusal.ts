import type { Node } from '../../engine/node.ts';
import { showMessageAt } from './messages.ts';

/** Why something isn't possible: the text, and a factor for how long it stays. */
export type Refusal = readonly [text: string, slow?: number];

export const showRefusal = ([text, slow]: Refusal, button: Node): void => showMessageAt(button, text, slow);
