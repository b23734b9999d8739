import { LAST_ORDINARY } from '../../core/cannonKinds.ts';
import { allPieces } from '../../core/pieces.ts';
import type { BoxData, MapRecord, PieceType, RoadRecord } from '../../core/records.ts';
import type { Piece } from '../rules/board.ts';
import { mapBoxData_add } from '../rules/field.ts';
import type { Merged } from '../rules/merging.ts';

/** The saved records of the player's own battlefield. */
interface FieldRecords {
  boxData: BoxData;
  mapPathData: RoadRecord | null;
}

/** Compares a piece with a saved one: by serial number, by the detail of a tower, or by type and level. */
const isSame =
  (saved: MapRecord) =>
  ({ type, record: { lv, d } }: Piece): boolean => {
    if (!saved.d || !d) return !saved.d && !d && type === saved.type && lv === saved.lv;
    return 'i' in saved.d && 'i' in d ? d.i === saved.d.i : d === saved.d;
  };

function takeFirst(pieces: Piece[], wanted: (piece: Piece) => boolean): Piece | undefined {
  const at = pieces.findIndex(wanted);
  return at < 0 ? undefined : pieces.splice(at, 1)[0];
}

/**
 * Undoes ordinary merges, the last one first. If a merged cannon no longer exists, its merge stays in the list, and so
 * do the merges that led to it.
 */
function unmerge(pieces: Piece[], merges: Merged[]): void {
  const gone: string[] = [];
  for (let at = merges.length - 1; at >= 0; at--) {
    const { type, lv, from } = merges[at];
    const lost = gone.indexOf(`${type} ${lv}`);
    const merged =
      lost < 0 && from < LAST_ORDINARY && takeFirst(pieces, (piece) => piece.type === type && piece.record.lv === lv);
    if (merged) {
      pieces.push({ type, record: { lv: from } }, { type, record: { lv: from } });
      merges.splice(at, 1);
    } else {
      if (lost >= 0) gone.splice(lost, 1);
      gone.push(`${type} ${from}`, `${type} ${from}`);
    }
  }
}

/** A copy of the positions of all pieces on the field, and of the roads. */
export class Formation {
  readonly #map: readonly MapRecord[];
  readonly #roads: RoadRecord | null;

  constructor({ boxData, mapPathData }: FieldRecords) {
    this.#map = boxData.mapBox.map((record) => ({ ...record }));
    this.#roads = mapPathData;
  }

  /**
   * Moves all pieces back to their old cells. Nothing else is restored: used pieces stay gone, new ones stay in the
   * grid, and upgrades are kept.
   */
  restore(field: FieldRecords, merges: Merged[]): void {
    const { boxData } = field;
    const pieces: Piece[] = allPieces(boxData);
    unmerge(pieces, merges);
    boxData.mapBox = [];
    for (const was of this.#map) {
      const piece = takeFirst(pieces, isSame(was));
      if (piece) mapBoxData_add(boxData.mapBox, piece, was);
    }
    const grid = (type: PieceType) =>
      pieces
        .filter((piece) => piece.type === type)
        // Pieces that stayed in the grid keep their record, so that they also keep their cell on the screen.
        .map(({ record }) => ('x' in record ? { lv: record.lv, ...(record.d && { d: record.d }) } : record));
    boxData.haveBoxType1 = grid(1);
    boxData.haveBoxType2 = grid(2);
    boxData.haveBoxType3 = grid(3);
    field.mapPathData = this.#roads;
  }
}
