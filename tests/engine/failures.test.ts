/*
 * Makes a component, a timer and a tween throw while one stage ticks, and checks that their
 * neighbours still run and that the thrown values reach the failure handler.
 */
import { afterEach, expect, it } from 'vitest';
import { after } from '../../src/engine/clock.ts';
import { eachTick } from '../../src/engine/component.ts';
import { onFailure } from '../../src/engine/failures.ts';
import { Node } from '../../src/engine/node.ts';
import { Stage } from '../../src/engine/stage.ts';
import { tween } from '../../src/engine/tween.ts';

afterEach(() => onFailure());

it('an error in one part is reported, and all other parts go on', () => {
  const reported: unknown[] = [];
  onFailure((error) => reported.push(error));
  const fail = (what: string) => () => {
    throw what;
  };
  const stage = new Stage();
  const scene = new Node();
  let steps = 0;
  eachTick(scene, fail('component'));
  eachTick(scene, () => steps++);
  stage.play(scene);
  after(0, fail('timer'));
  after(0, () => steps++);
  tween(scene)
    .call(fail('tween'))
    .call(() => steps++)
    .start();
  for (let i = 0; i < 3; i++) stage.tick();
  // The timer and the tween fail once, the component in each of the three ticks. The working parts
  // count 3 + 1 + 1 = 5 steps.
  expect([reported, steps]).toEqual([['timer', 'tween', 'component', 'component', 'component'], 5]);
});
