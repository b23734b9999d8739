import { type Bundle, pictures, plain } from '../bundle.ts';
import { CANNONS, cannon, LAYERS } from '../cannon.ts';
import { TOWERS, tower } from '../tower.ts';

/** Returns the layers of a cannon, named `<name><id>/<layer>`. Ordinary cannons have no emblem. */
export function cannonLayers(name: string, id: number, density: number): Bundle {
  const bundle: Bundle = {};
  for (const layer of LAYERS) {
    const drawing = cannon(id, [layer]);
    if (drawing) bundle[`${name}${id}/${layer}`] = plain(drawing, density);
  }
  return bundle;
}

export const cannons = (): Bundle => ({
  ...Object.assign({}, ...CANNONS.map((id) => cannonLayers('', id, 1.5))),
  ...Object.assign(
    {},
    ...TOWERS.map((kind) =>
      pictures(`talou/${kind}/`, { 1: 1, 2: 2, 3: 3 }, (grade) => plain(tower(kind, grade), 1.5)),
    ),
  ),
});
