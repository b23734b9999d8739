import { custom, group } from '../engine/tree.ts';
import { SkinRow } from './skinRow.ts';

const GAP = 10;

/** Layout of the store page with the skins, one row for each kind. A tap on a row opens the skin shop. */
export function skinsLayout(height: number) {
  const row = Math.min(300, (height + GAP) / 4 - GAP);
  const at = (index: number) => ({ y: -row / 2 - index * (row + GAP) });
  return group(
    'skinsPage',
    {},
    custom('bg', new SkinRow('bg', row), at(0)),
    custom('fk', new SkinRow('fk', row), at(1)),
    custom('road', new SkinRow('road', row), at(2)),
    custom('stone', new SkinRow('stone', row), at(3)),
  );
}
