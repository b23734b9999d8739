import type { Node } from '../../engine/node.ts';
import { sayBy } from './say.ts';

/** Why something isn't possible: the text, and a factor for how long it stays. */
export type Refusal = readonly [text: string, slow?: number];

export const refuse = ([text, slow]: Refusal, button: Node): void => sayBy(button, text, slow);
