import type { MapLayout } from '../battle/core/model.ts';
import type { Cell } from '../core/records.ts';
import layouts from './mapLayouts.json';

/**
 * The fixed maps, by layout index. The JSON file is compact: a cell is its column and row ("07"), a road is the steps
 * from its start to the end (r, l, d, u), and `looks` are the pictures of the stones in order.
 */

const STEPS: Record<string, [dx: number, dy: number]> = { r: [1, 0], l: [-1, 0], d: [0, 1], u: [0, -1] };

const cells = (text: string): Cell[] =>
  text === '' ? [] : text.split(' ').map((cell) => ({ x: Number(cell[0]), y: Number(cell[1]) }));

function road(start: Cell | undefined, steps: string | undefined): Cell[] | undefined {
  if (!start || !steps) return undefined;
  let { x, y } = start;
  return Array.from(steps, (step) => {
    x += STEPS[step][0];
    y += STEPS[step][1];
    return { x, y };
  });
}

export const mapList: readonly MapLayout[] = layouts.map((packed, mapIndex) => {
  const [start1, start2, start3] = cells(packed.starts);
  const steps = packed.roads.split(' ');
  const road2 = road(start2, steps[1]);
  const road3 = road(start3, steps[2]);
  return {
    row: packed.row,
    col: packed.col,
    ...(steps.length > 1 && { roads: steps.length as 2 | 3 }),
    start1: start1!,
    ...(start2 && { start2 }),
    ...(start3 && { start3 }),
    end: cells(packed.end)[0],
    stoneList: cells(packed.stones),
    stoneType: Array.from(packed.looks, Number),
    initialPath: { road1: road(start1, steps[0])!, ...(road2 && { road2 }), ...(road3 && { road3 }), mapIndex },
    initialBoxs: [
      ...cells(packed.light).map((cell) => ({ ...cell, type: 1 as const })),
      ...cells(packed.shadow).map((cell) => ({ ...cell, type: 2 as const })),
    ],
  };
});
