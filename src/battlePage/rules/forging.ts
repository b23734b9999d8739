import type { ForgeApi, ForgeTab } from '../../contracts/battlePage.ts';
import { isGod } from '../../core/cannonKinds.ts';
import type { Piece } from './board.ts';
import { MAX_STARS, starsOf } from './merging.ts';
import { sortBoxs } from './sorting.ts';

const hasStars = (piece: Piece): boolean => {
  const stars = starsOf(piece);
  return stars > 0 && stars <= MAX_STARS;
};

const ACCEPTS: Readonly<Record<ForgeTab, (piece: Piece) => boolean>> = {
  reforge: hasStars,
  recycle: (piece) => hasStars(piece) && !isGod(piece.record.lv),
  towers: ({ type }) => type === 3,
};

/** Returns the sort key. Higher ones come first: gods and demons by type and level, then star cannons by stars. */
function sortKey(piece: Piece): [god: number, first: number, second: number] {
  const { type, record } = piece;
  return isGod(record.lv) ? [1, -type, -record.lv] : [0, starsOf(piece), type];
}

/** Returns the pieces that the current tab of the forge accepts, except the one that is already in its slot. */
export function forgePieces(pieces: readonly Piece[], { tab, slot }: Pick<ForgeApi, 'tab' | 'slot'>): Piece[] {
  const taken = pieces.filter((piece) => ACCEPTS[tab](piece) && piece.record !== slot?.record);
  if (tab === 'towers') return sortBoxs(taken);
  return taken
    .map((piece) => ({ piece, by: sortKey(piece) }))
    .sort(({ by: a }, { by: b }) => b[0] - a[0] || b[1] - a[1] || b[2] - a[2])
    .map(({ piece }) => piece);
}
