import { circle, Drawing } from './drawing.ts';
import { CELL } from './field.ts';

const HALF = CELL / 2;
const LAYERS: [string, number][] = [
  ['#8A5A2B', 94],
  ['#D9A55C', 86],
  ['#F7DDA0', 74],
]; // edge, slope, sand

const LINE = {
  right: `M${HALF} ${HALF}H${CELL}`,
  left: `M0 ${HALF}H${HALF}`,
  down: `M${HALF} ${HALF}V${CELL}`,
  up: `M${HALF} 0V${HALF}`,
};
const BEND = {
  // quarter circles around the corners of the cell
  leftDown: `M0 ${HALF}A${HALF} ${HALF} 0 0 1 ${HALF} ${CELL}`,
  leftUp: `M0 ${HALF}A${HALF} ${HALF} 0 0 0 ${HALF} 0`,
  rightDown: `M${CELL} ${HALF}A${HALF} ${HALF} 0 0 0 ${HALF} ${CELL}`,
  rightUp: `M${CELL} ${HALF}A${HALF} ${HALF} 0 0 1 ${HALF} 0`,
};
const across = [LINE.left, LINE.right];
const upright = [LINE.up, LINE.down];

/** The courses of the twelve road pictures, by picture index. */
const COURSES = [
  [LINE.right],
  [BEND.leftDown],
  across,
  upright,
  [BEND.leftUp],
  [LINE.left],
  [LINE.down],
  [LINE.up],
  [...across, BEND.leftDown, BEND.rightDown],
  [...upright, BEND.rightUp, BEND.rightDown],
  [...across, BEND.leftUp, BEND.rightUp],
  [...across, ...upright, ...Object.values(BEND)],
];
const PEBBLES: [number, number, number][] = [
  [50, 44, 3],
  [78, 72, 4],
  [58, 80, 2.5],
];

/** Road picture 0-11, drawn in the whole cell so that neighbours meet without a seam. */
export function road(index: number): Drawing {
  const d = new Drawing(CELL, CELL);
  const ends = COURSES[index].length === 1 && ![1, 4].includes(index);
  for (const [colour, width] of LAYERS) {
    d.add(
      ...COURSES[index].map((course) => `<path d="${course}" fill="none" stroke="${colour}" stroke-width="${width}"/>`),
    );
    if (ends) d.add(circle(HALF, HALF, width / 2, colour));
  }
  // the bend upwards has its sand where the others have their edge
  const lying = (y: number) => (index === 4 ? CELL - y : y);
  return d.add(...PEBBLES.map(([x, y, r]) => circle(x, lying(y), r, '#D9A55C', 0, 'opacity=".7"')));
}
