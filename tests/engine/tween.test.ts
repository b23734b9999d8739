/*
 * Drives a repeated tween by hand, without a stage, and reads the height every half second.
 */
import { expect, it } from 'vitest';
import { TICKS_PER_SECOND } from '../../src/engine/clock.ts';
import { Node } from '../../src/engine/node.ts';
import { tween, updateTweens } from '../../src/engine/tween.ts';

it('relative steps start from the current values, also when they are repeated', () => {
  const node = new Node();
  node.y = 100;
  tween(node).by(0.5, { y: 8 }).by(0.5, { y: -2 }).repeat(2).start();
  const heights = [1, 2, 3, 4].map(() => {
    for (let i = 0; i < TICKS_PER_SECOND / 2; i++) updateTweens();
    return node.y;
  });
  // The second round starts from 106, where the first one ended: 106 + 8 = 114, then 114 - 2 =
  // 112.
  expect(heights).toEqual([108, 106, 114, 112]);
});
