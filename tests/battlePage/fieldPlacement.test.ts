/*
 * Measures the field's background on screens of different heights and compares its edges with the
 * strip above and the tabs below. The start function waits until the background has a size, and
 * plate then calculates the edges anew at each call, so a test can compare them before and after a
 * change.
 */
import { expect, test } from 'vitest';
import { startGame } from '../startGame.ts';

/** Returns the position of the field's background, and of its neighbours above and below. */
function begin(height: number, bestStage = 0) {
  const game = startGame({ width: 750, height, save: { userData: { stage: bestStage, bestStage } } });
  const find = (name: string) => game.game.node.find(name)!;
  const plate = () => {
    // The position is the centre and y grows upwards. A height of 600 at scale 1.2 and y 200 gives
    // a top of 560 and a bottom of -160.
    const { y, scale, height, width } = find('mapBgNode');
    return { scale, top: y + (scale * height) / 2, bottom: y - (scale * height) / 2, width: scale * width };
  };
  while (!find('mapBgNode').width) game.frames(1);
  return { game, plate, strip: find('stripNode').toWorld().y, tabs: find('midUiNode').y };
}

test('small fields are enlarged on tall screens, wide ones keep their size', () => {
  expect(begin(1334).plate().scale).toBe(1);
  // Stage 200 has a wide field, which keeps scale 1 in spite of the tall screen.
  expect(begin(1624, 200).plate().scale).toBe(1);
  const { game, plate, strip, tabs } = begin(1624);
  const { scale, top, bottom, width } = plate();
  expect(scale).toBeGreaterThan(1.2);
  expect([top < strip - 25, bottom > tabs + 13, width < 560]).toEqual([true, true, true]);
  // Touches still find the right cells.
  expect(game.boxsMap.getBoxByPos(game.boxsMap.getPosByColRow(2, 1))).toMatchObject({ x: 2, y: 1 });
});

test('the field uses the space of the merge grid while that is hidden', () => {
  const { game, plate, tabs } = begin(1334);
  const before = plate();
  game.game.showBoard(false);
  game.seconds(1);
  expect(plate().scale).toBeGreaterThan(1.2);
  // The position of the tabs was read before the grid was hidden, so this shows that the field now
  // reaches into the space below it.
  expect(plate().bottom).toBeLessThan(tabs);
  game.game.showBoard(true);
  game.frames(1);
  expect(plate()).toEqual(before);
});
