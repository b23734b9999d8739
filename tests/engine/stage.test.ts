import { expect, test } from 'vitest';
import { Stage } from '../../src/engine/stage.ts';

/**
 * Runs a stage for a minute, with a clock that only knows whole milliseconds. Returns how many frames there were from
 * one tick to the next: a single number if the ticks are regular.
 */
function framesPerTick(rate: number): Set<number> {
  const stage = new Stage();
  const counts = new Set<number>();
  let frames = 0;
  for (let frame = 1; frame <= 60 * rate; frame++) {
    const [before, now] = [frame - 1, frame].map((count) => Math.floor((count * 1000) / rate));
    frames++;
    if (!stage.advance((now - before) / 1000)) continue;
    counts.add(frames);
    frames = 0;
  }
  return counts;
}

test.each([
  [59.94, 1],
  [60.1, 1],
  [119.88, 2],
])('at %f Hz, the number of frames from one tick to the next is always %i', (rate, frames) => {
  expect(framesPerTick(rate)).toEqual(new Set([frames]));
});

test('there are 60 ticks per second at any frame rate', () => {
  for (const rate of [30, 50, 60, 75, 90, 120, 144]) {
    const stage = new Stage();
    let ticks = 0;
    stage.tick = () => ticks++;
    for (let frame = 0; frame < 10 * rate; frame++) stage.advance(1 / rate);
    expect(Math.abs(ticks - 600), `${rate} Hz`).toBeLessThanOrEqual(1);
  }
});
