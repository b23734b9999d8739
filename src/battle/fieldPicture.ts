import type { ShownField } from '../contracts/battlePage.ts';
import { starDetail } from '../core/cannonKinds.ts';
import { getPaoFQByStr } from '../core/crystals.ts';
import { mapList } from '../data/mapLayouts.ts';
import { eachTick } from '../engine/component.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { cellCentre, Ground } from '../ui/field/ground.ts';
import { PieceView } from '../ui/pieceView.ts';
import { CELL } from './core/constants.ts';
import { createField, setRoads } from './core/field.ts';
import { ORB_SCALE, orbTurnPerStep } from './core/orbs.ts';
import { roadsAround } from './core/ownField.ts';
import { badgeScale } from './fieldView.ts';
import { Gate } from './gate.ts';

/**
 * Returns roads and pieces that fit together. If the given ones don't, the cannons move to the recommended cells of the
 * map, as far as there are enough, and the roads are the default ones.
 */
function matchRoadsAndPieces({ mapIndex, roads, pieces }: ShownField): Pick<Required<ShownField>, 'roads' | 'pieces'> {
  const layout = mapList[mapIndex];
  const possible = roadsAround(layout, mapIndex, roads ?? null, pieces);
  if (possible && (!roads || possible === roads)) return { roads: possible, pieces };
  const moved = ([1, 2] as const).flatMap((type) => {
    const cannons = pieces.filter((piece) => piece.type === type);
    return layout.initialBoxs
      .filter((cell) => cell.type === type)
      .slice(0, cannons.length)
      .map(({ x, y }, index) => ({ ...cannons[index], x, y }));
  });
  return { roads: layout.initialPath, pieces: moved };
}

/** Creates the ring of orbs that circle a cannon. */
function orbRing(kind: number, count: number): Node {
  const node = new Node('ring');
  for (let i = 0; i < count; i++) {
    const orb = node.add(new Sprite(`orb/${kind}`));
    const angle = (2 * Math.PI * i) / count;
    orb.place(CELL * Math.cos(angle), CELL * Math.sin(angle));
    orb.scale = ORB_SCALE;
  }
  const turn = orbTurnPerStep(count);
  eachTick(node, () => {
    node.angle = (node.angle + turn) % 360;
  });
  return node;
}

/** Creates a picture of a battlefield, without monsters and shots. */
export function fieldPicture(shown: ShownField): Node {
  const { mapIndex, skins } = shown;
  const { roads, pieces } = matchRoadsAndPieces(shown);
  const field = createField({ time: 0 }, mapList[mapIndex], mapIndex);
  setRoads(field, roads);

  const picture = new Node('field');
  const background = picture.add(new Node('plate'));
  const grid = picture.add(new Node('grid'));
  grid.scale = field.scale;
  const ground = grid.add(new Ground(background, (kind) => skins[kind]));
  ground.draw(field);
  eachTick(ground, () => ground.turnPortals());

  // Below the pieces, so that their stars and levels stay readable.
  const orbs = grid.add(new Node('orbs'));
  for (const piece of pieces) {
    const { x, y } = cellCentre(field, piece);
    const view = grid.add(new PieceView());
    view.show(piece);
    view.place(x, y);
    view.badge.scale = badgeScale(field);
    const ring = piece.type !== 3 && getPaoFQByStr(starDetail(piece.d)?.fq);
    if (ring) orbs.add(orbRing(ring.id, ring.lv)).place(x, y);
  }
  const gate = cellCentre(field, field.layout.end);
  grid.add(new Gate()).place(gate.x, gate.y);
  return picture;
}
