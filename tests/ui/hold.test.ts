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
  const it = { steps: 0, most: Number.POSITIVE_INFINITY };
  onHold(button, () => it.steps < it.most && ++it.steps > 0);
  return Object.assign(world, {
    button,
    touches,
    it,
    press: () => touches.start(0, 0, 0),
    release: () => touches.end(0),
  });
}

it('a tap takes one step, and a held button repeats it faster and faster', () => {
  const { it, press, release, frames } = begin();
  press();
  frames(39);
  release();
  expect(it.steps).toBe(1);
  press();
  const after = [40, 179, 180, 419, 420, 540, 660].map((tick, i, ticks) => {
    frames(tick - (ticks[i - 1] ?? 0));
    return it.steps - 1;
  });
  expect(after).toEqual([1, 14, 15, 62, 64, 306, 792]);
  release();
  frames(60);
  expect(it.steps - 1).toBe(792);
});

type World = ReturnType<typeof begin>;

it.each<[string, (world: World) => void]>([
  ['a step answers false', ({ it }) => (it.most = it.steps)],
  ['the finger slides off', ({ touches }) => touches.move(0, 300, 0)],
  ['it is disabled', ({ button }) => (button.enabled = false)],
  ['it is hidden', ({ button }) => (button.active = false)],
  ['the page is hidden', ({ host }) => host.hide()],
  ['a window opens above', ({ Main }) => Main.open('yesOrNo', { title: '提示', text: '' })],
])('the repetition ends when %s', (_why, happen) => {
  const world = begin();
  const { it, press, release, seconds } = world;
  press();
  seconds(1);
  const before = it.steps;
  expect(before).toBeGreaterThan(1);
  happen(world);
  seconds(2);
  Object.assign(it, { most: Number.POSITIVE_INFINITY });
  Object.assign(world.button, { enabled: true, active: true });
  seconds(2);
  release();
  expect(it.steps).toBe(before);
});
