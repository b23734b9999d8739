/*
 * Checks a button that repeats its step while a finger holds it. `begin` puts such a button into a
 * running game and drives it with real touches, while a counter records the steps.
 */
import { expect, it } from 'vitest';
import { Button } from '../../src/ui/button.ts';
import { onHold } from '../../src/ui/hold.ts';
import { startGame } from '../startGame.ts';

function begin() {
  const world = startGame();
  world.seconds(1.5);
  const button = world.Main.node.add(new Button('升级'));
  button.order = 5;
  const { touches } = world.stage;
  /** The number of steps so far, and their limit. */
  const counter = { steps: 0, limit: Number.POSITIVE_INFINITY };
  // Counts a step and reports true. Once the limit is reached it returns false without counting,
  // which ends the repetition.
  onHold(button, () => counter.steps < counter.limit && ++counter.steps > 0);
  return Object.assign(world, {
    button,
    touches,
    counter,
    press: () => touches.start(0, 0, 0),
    release: () => touches.end(0),
  });
}

it('a tap takes one step, and a held button repeats it faster and faster', () => {
  const { counter, press, release, frames } = begin();
  press();
  frames(39);
  release();
  expect(counter.steps).toBe(1);
  press();
  // The ticks are counted from the press, so each round runs only the difference to the one
  // before. Steps come every 10 ticks from tick 40, every 5 from 180, then 2 per tick from 420 and
  // 4 from 540: 62 + 120 * 2 + 4 = 306.
  const after = [40, 179, 180, 419, 420, 540, 660].map((tick, i, ticks) => {
    frames(tick - (ticks[i - 1] ?? 0));
    return counter.steps - 1;
  });
  expect(after).toEqual([1, 14, 15, 62, 64, 306, 792]);
  release();
  frames(60);
  expect(counter.steps - 1).toBe(792);
});

type World = ReturnType<typeof begin>;

it.each<[string, (world: World) => void]>([
  ['a step returns false', ({ counter }) => (counter.limit = counter.steps)],
  ['the finger slides off', ({ touches }) => touches.move(0, 300, 0)],
  ['the button is disabled', ({ button }) => (button.enabled = false)],
  ['the button is hidden', ({ button }) => (button.active = false)],
  ['the page is hidden', ({ host }) => host.hide()],
  ['a window opens above', ({ Main }) => Main.open('yesOrNo', { title: '提示', text: '' })],
])('the repetition ends when %s', (_why, happen) => {
  const world = begin();
  const { counter, press, release, seconds } = world;
  press();
  seconds(1);
  const before = counter.steps;
  expect(before).toBeGreaterThan(1);
  happen(world);
  seconds(2);
  // Most causes are undone while the finger is still down. The repetition must not resume, and the
  // release must not count as a tap.
  counter.limit = Number.POSITIVE_INFINITY;
  Object.assign(world.button, { enabled: true, active: true });
  seconds(2);
  release();
  expect(counter.steps).toBe(before);
});
