/*
 * Runs the popup animations tick by tick on a bare node. The callbacks record the scale at the
 * moment they are called.
 */
import { expect, it } from 'vitest';
import { hideAct, showAct } from '../../src/core/popupActs.ts';
import { Node } from '../../src/engine/node.ts';
import { updateTweens } from '../../src/engine/tween.ts';

it('popup animations end at exactly full size or at 0', () => {
  const panel = new Node();
  const done: number[] = [];
  const run = (ticks: number) => {
    for (let i = 0; i < ticks; i++) updateTweens();
  };
  showAct(panel, () => done.push(panel.scale));
  expect(panel.scale).toBe(0);
  // Showing takes 18 ticks and hiding takes 9. The comparison is exact, so a last step of 0.999
  // would fail.
  run(17);
  expect(done).toEqual([]);
  run(1);
  expect(done).toEqual([1]);
  hideAct(panel, () => done.push(panel.scale));
  run(9);
  expect(done).toEqual([1, 0]);
});
