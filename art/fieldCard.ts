import { cannon } from './cannon.ts';
import { Drawing } from './drawing.ts';
import { CELL, gate, plate, portal, tile } from './field.ts';
import { monster } from './monster.ts';
import { SKY } from './palette.ts';
import { road } from './road.ts';
import { rays, sky } from './scene.ts';

/** Apps show shared pictures with an aspect ratio of 5:4. */
const WIDTH = 500;
const HEIGHT = 400;

/** Indices of the road pictures, row by row. -1 is a cell without a road. */
const ROAD = [
  [0, 2, 2, 1],
  [-1, -1, -1, 3],
  [0, 2, 2, 4],
];
const [COLUMNS, ROWS] = [ROAD[0].length, ROAD.length];
const RIM = 18;
/** Makes each cell exactly 104 units wide. A fraction would cause seams between the cells. */
const SCALE = 104 / CELL;

/** Cannons in the middle row, monsters in the upper row, and the skins of tiles and road. */
interface Look {
  cannons: readonly number[];
  monsters: readonly string[];
  tiles: number;
  road: number;
}

function field(look: Look): Drawing {
  const [width, height] = [COLUMNS * CELL, ROWS * CELL];
  const d = new Drawing(width, height);
  const put = (picture: Drawing, x: number, y: number) => d.add(picture.group(`translate(${x * CELL} ${y * CELL})`));
  d.add(plate(width + 2 * RIM, height + 2 * RIM + 8, look.tiles).group(`translate(${-RIM} ${-RIM})`));
  ROAD.forEach((row, y) => {
    row.forEach((way, x) => {
      put(tile((x + y) % 2 === 1, look.tiles), x, y);
      if (way >= 0) put(road(way, look.road), x, y);
    });
  });
  put(portal(), 0, 0);
  put(gate(), 0, ROWS - 1);
  for (const [at, key] of look.monsters.entries()) put(monster(key, 96), at + 1.1, 0.08);
  for (const [at, id] of look.cannons.entries()) put(cannon(id)!, at, 0.94);
  return d;
}

function card(look: Look): Drawing {
  const middle = `translate(${WIDTH / 2} ${HEIGHT / 2}) scale(${SCALE})`;
  return new Drawing(WIDTH, HEIGHT).add(
    sky(WIDTH, HEIGHT, SKY.morning).group(),
    rays(WIDTH, HEIGHT).group(),
    field(look).group(`${middle} translate(${(-COLUMNS * CELL) / 2} ${(-ROWS * CELL) / 2})`),
  );
}

/** Pictures for shared links: the game, the player's own field, and the field of another player. */
export const fieldCards = {
  game: () => card({ cannons: [103, 206, 112], monsters: ['00', '10'], tiles: 0, road: 0 }),
  own: () => card({ cannons: [112, 113, 212], monsters: ['00', '30'], tiles: 0, road: 0 }),
  other: () => card({ cannons: [133, 231, 118], monsters: ['boss1', '31'], tiles: 3, road: 2 }),
};
