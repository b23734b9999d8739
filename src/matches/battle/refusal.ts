import type { Node } from '../../engine/node.ts';
import { sayBy } from './say.ts';

/** Why something can't be: the words, and how much slower than usual they come. */
export type Refusal = readonly [text: string, slow?: number];

export const refuse = ([text, slow]: Refusal, button: Node): void => sayBy(button, text, slow);
