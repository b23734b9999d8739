/*
 * Simulates touches and ticks on a stage to check that a tap on a coasting list only stops it,
 * while the same tap on a resting list reaches a row.
 */
import { expect, it } from 'vitest';
import { makeButton } from '../../src/engine/button.ts';
import { Node } from '../../src/engine/node.ts';
import { ScrollList } from '../../src/engine/scroll.ts';
import { Stage } from '../../src/engine/stage.ts';

it('a touch stops a moving list without tapping a row, and taps rows when the list is at rest', () => {
  const stage = new Stage();
  const tapped: number[] = [];
  const list = stage.root.add(
    new ScrollList<number>({
      width: 400,
      height: 600,
      rowHeight: 100,
      make: () => Object.assign(new Node(), { width: 400, height: 100 }),
      fill: (row, item) => makeButton(row, { tapped: () => tapped.push(item) }),
    }),
  );
  list.items = Array.from({ length: 100 }, (_, index) => index);
  const ticks = (count: number) => {
    for (let i = 0; i < count; i++) stage.tick();
  };
  const tap = () => {
    stage.touches.start(1, 0, 20);
    ticks(3);
    stage.touches.end(1);
  };

  stage.touches.start(1, 0, -200);
  for (let y = -200; y <= 200; y += 40) {
    stage.touches.move(1, 0, y);
    ticks(1);
  }
  stage.touches.end(1);
  ticks(5);
  tap();
  const stopped = list.offset;
  ticks(30);
  expect(list.offset).toBe(stopped);
  // The finger moved 400 units in all, so a larger offset proves that the list went on coasting
  // after the release.
  expect(stopped).toBeGreaterThan(400);
  expect(tapped).toEqual([]);
  tap();
  // The tap at y = 20 is 280 below the top edge at y = 300. With an offset of 430, for example, it
  // hits row floor(710 / 100) = 7.
  expect(tapped).toEqual([Math.floor((stopped + 280) / 100)]);
  stage.end();
});
