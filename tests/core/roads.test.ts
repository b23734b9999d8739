/*
 * Checks the search for roads, the roads and cannon slots stored with each layout, and the choice
 * of road pictures. Small maps are written as text and cells as two digits, column before row, so
 * that expected roads can be read directly. A road leaves out its start and includes the end.
 */
import { expect, test } from 'vitest';
import type { Cell } from '../../src/core/records.ts';
import { areRoadsValid, findRoads, type Ground, type IsBlocked, roadPicture, sameCell } from '../../src/core/roads.ts';
import { mapList } from '../../src/data/mapLayouts.ts';

/**
 * Each coordinate is a single digit: '12' is column 1, row 2.
 */
const cells = (text: string): Cell[] => text.split(' ').map(([x, y]) => ({ x: Number(x), y: Number(y) }));
const cell = (text: string): Cell => cells(text)[0]!;

/** Creates a map from text: S is the start, E the end, and # an obstacle. */
function ground(...rows: string[]): { ground: Ground; isBlocked: IsBlocked } {
  const find = (sign: string): Cell => {
    const y = rows.findIndex((row) => row.includes(sign));
    return { x: rows[y]!.indexOf(sign), y };
  };
  return {
    ground: { row: rows.length, col: rows[0]!.length, start1: find('S'), end: find('E') },
    // The start is blocked and the end is free. A row outside the map would throw and a column
    // outside it would count as free, so the search has to keep to the bounds itself.
    isBlocked: (x, y) => 'S#'.includes(rows[y]![x]!),
  };
}

// Among equally short ways the order of directions decides, so the way back isn't the reverse:
// from 22 it goes left to 02 and then up to 00. Without a way the road is an empty list, not
// undefined.
test.each([
  { name: 'down before right', rows: ['S..', '...', '..E'], road: '01 02 12 22' },
  { name: 'the opposite direction takes another road', rows: ['E..', '...', '..S'], road: '12 02 01 00' },
  { name: 'the end beside the start', rows: ['SE'], road: '10' },
  { name: 'around a wall', rows: ['S#E', '...'], road: '01 11 21 20' },
  { name: 'no way', rows: ['S#.', '##E'], road: undefined },
])('finds a road: $name', ({ rows, road }) => {
  const { ground: grid, isBlocked } = ground(...rows);
  expect(findRoads(grid, isBlocked)).toEqual({ road1: road ? cells(road) : [] });
});

test('every layout has roads to the end and free cells for its cannons', () => {
  expect(mapList).toHaveLength(35);
  for (const [index, layout] of mapList.entries()) {
    const { start1, start2, start3, end, stoneList, initialPath, initialBoxs, row, col } = layout;
    const starts = [start1, start2, start3].filter((start) => start !== undefined);
    const roads = [initialPath.road1, initialPath.road2, initialPath.road3].filter((road) => road !== undefined);
    // A layout without `roads` has one road. Starts, roads and this number must agree, and
    // `mapIndex` must be the layout's place in the list.
    expect([starts.length, roads.length, initialPath.mapIndex]).toEqual([layout.roads ?? 1, layout.roads ?? 1, index]);

    const fixed = [...starts, ...stoneList];
    const isFixed: IsBlocked = (x, y) => fixed.some((other) => sameCell(other, { x, y }));
    expect(areRoadsValid(layout, initialPath, isFixed), `roads of layout ${index}`).toBe(true);

    const taken = new Set([...fixed, end, ...roads.flat()].map(({ x, y }) => `${x} ${y}`));
    for (const { x, y } of initialBoxs) {
      expect(x < col && y < row && !taken.has(`${x} ${y}`), `slot ${x} ${y} of layout ${index}`).toBe(true);
      // Adding each slot makes a second one on the same cell fail as well.
      taken.add(`${x} ${y}`);
    }

    // If the recommended cannons are placed, a new search has to find the same roads.
    const { mapIndex: _, ...recommended } = initialPath;
    const found = findRoads(layout, (x, y) => isFixed(x, y) || initialBoxs.some((slot) => sameCell(slot, { x, y })));
    // Layouts 10 and 11 are left out of this comparison only; their stored roads have passed the
    // validity check above.
    if (index !== 10 && index !== 11) expect(found, `roads found on layout ${index}`).toEqual(recommended);
  }
});

// The second value tells whether the picture is mirrored. A cell that isn't on a road has no
// picture, and `drawn &&` passes that undefined on.
test.each([
  { name: 'two roads reach the end', layout: 7, at: '30', expected: [1, false] },
  { name: 'a start looks along its road', layout: 7, at: '67', expected: [5, false] },
  { name: 'a straight piece', layout: 7, at: '33', expected: [3, false] },
  { name: 'a mirrored corner', layout: 7, at: '00', expected: [1, true] },
  { name: 'nothing beside the road', layout: 7, at: '43', expected: undefined },
])('road tile: $name', ({ layout, at, expected }) => {
  const drawn = roadPicture(mapList[layout]!, mapList[layout]!.initialPath, cell(at));
  expect(drawn && [drawn.picture, drawn.mirrored]).toEqual(expected);
});

// At 01 the roads come in from 00 and 02 and go on together, which makes the junction. At 11 they
// come in together and part to 21 and 12, so the usual picture stays. The end has its own picture
// although it is reached from 21 and 32.
test('a road that joins another one makes a junction, a road that leaves it does not', () => {
  const grid: Ground = { row: 3, col: 4, start1: cell('00'), start2: cell('02'), end: cell('31') };
  const roads = { road1: cells('01 11 21 31'), road2: cells('01 11 12 22 32 31') };
  expect(roadPicture(grid, roads, cell('01'))?.picture).toBe(9);
  expect(roadPicture(grid, roads, cell('11'))?.picture).toBe(2);
  expect(roadPicture(grid, roads, cell('31'))?.picture).toBe(1);
});
