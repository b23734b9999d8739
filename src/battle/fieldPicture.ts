import type { ShownField } from '../contracts/board.ts';
import { getPaoFQByStr } from '../core/crystals.ts';
import { starDetail } from '../core/kinds.ts';
import { mapList } from '../data/mapLayouts.ts';
import { eachTick } from '../engine/component.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { cellPlace, Ground } from '../ui/field/ground.ts';
import { PieceView } from '../ui/piece.ts';
import { CELL } from './core/constants.ts';
import { createField, setRoads } from './core/field.ts';
import { roadsAround } from './core/ownField.ts';
import { Gate } from './gate.ts';

const ORB_SIZE = 0.8;
/** Rotation of the orbs in degrees per tick, by their level. */
const ORB_TURN = (level: number): number => (level < 5 ? 1.2 : level < 9 ? 1.8 : level < 12 ? 2.4 : 3);
/** Smallest scale of stars and levels on the screen. */
const SIGNS = 0.8;

/**
 * Returns roads and pieces that fit together. If the given ones don't, the cannons move to the recommended cells of the
 * map, as far as there are enough, and the roads are the default ones.
 */
function settle({ mapIndex, roads, pieces }: ShownField): Pick<Required<ShownField>, 'roads' | 'pieces'> {
  const layout = mapList[mapIndex];
  const free = roadsAround(layout, mapIndex, roads ?? null, pieces);
  if (free && (!roads || free === roads)) return { roads: free, pieces };
  const seated = ([1, 2] as const).flatMap((type) => {
    const cannons = pieces.filter((piece) => piece.type === type);
    return layout.initialBoxs
      .filter((place) => place.type === type)
      .slice(0, cannons.length)
      .map(({ x, y }, at) => ({ ...cannons[at], x, y }));
  });
  return { roads: layout.initialPath, pieces: seated };
}

/** Creates the orbs that circle a cannon. The level is their number. */
function orbRing(id: number, level: number): Node {
  const node = new Node('ring');
  for (let i = 0; i < level; i++) {
    const orb = node.add(new Sprite(`orb/${id}`));
    const angle = (2 * Math.PI * i) / level;
    orb.place(CELL * Math.cos(angle), CELL * Math.sin(angle));
    orb.scale = ORB_SIZE;
  }
  const turn = ORB_TURN(level);
  eachTick(node, () => {
    node.angle = (node.angle + turn) % 360;
  });
  return node;
}

/** Creates a picture of a battlefield, without monsters and shots. */
export function fieldPicture(shown: ShownField): Node {
  const { mapIndex, skins } = shown;
  const { roads, pieces } = settle(shown);
  const field = createField({ time: 0 }, mapList[mapIndex], mapIndex);
  setRoads(field, roads);

  const whole = new Node('field');
  const plate = whole.add(new Node('plate'));
  const grid = whole.add(new Node('grid'));
  grid.scale = field.scale;
  const ground = grid.add(new Ground(plate, (kind) => skins[kind]));
  ground.draw(field);
  eachTick(ground, () => ground.turnPortals());

  // Below the pieces, so that their stars and levels stay readable.
  const orbs = grid.add(new Node('orbs'));
  for (const piece of pieces) {
    const { x, y } = cellPlace(field, piece);
    const view = grid.add(new PieceView());
    view.show(piece);
    view.place(x, y);
    view.badge.scale = Math.max(1, SIGNS / field.scale);
    const orb = piece.type !== 3 && getPaoFQByStr(starDetail(piece.d)?.fq);
    if (orb) orbs.add(orbRing(orb.id, orb.lv)).place(x, y);
  }
  const gate = cellPlace(field, field.layout.end);
  grid.add(new Gate()).place(gate.x, gate.y);
  return whole;
}
