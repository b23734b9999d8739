import { expect, test } from 'vitest';
import { Stage } from '../../src/engine/stage.ts';

/**
 * Counts the frames from one tick to the next for a minute, with a clock that only knows whole milliseconds. Returns
 * the different counts.
 */
function steps(rate: number): Set<number> {
  const stage = new Stage();
  const seen = new Set<number>();
  let still = 0;
  for (let picture = 1; picture <= 60 * rate; picture++) {
    const [before, now] = [picture - 1, picture].map((at) => Math.floor((at * 1000) / rate));
    still++;
    if (!stage.advance((now - before) / 1000)) continue;
    seen.add(still);
    still = 0;
  }
  return seen;
}

test.each([
  [59.94, 1],
  [60.1, 1],
  [119.88, 2],
])('at %f Hz, the number of frames from one tick to the next is always %i', (rate, every) => {
  expect(steps(rate)).toEqual(new Set([every]));
});

test('there are 60 ticks per second at any frame rate', () => {
  for (const rate of [30, 50, 60, 75, 90, 120, 144]) {
    const stage = new Stage();
    let ticks = 0;
    stage.tick = () => ticks++;
    for (let picture = 0; picture < 10 * rate; picture++) stage.advance(1 / rate);
    expect(Math.abs(ticks - 600), `${rate} pictures`).toBeLessThanOrEqual(1);
  }
});
