import { cannonId, FIRST_GOD, FIRST_STAR, isStar, starDetail } from '../../core/cannonKinds.ts';
import { decodeNum, ZERO } from '../../core/encoding.ts';
import { allPieces, newStarCannon, repairPiece } from '../../core/pieces.ts';
import type {
  BoxData,
  GridRecord,
  MapRecord,
  PieceType,
  StarCannonRecord,
  TowerRecord,
  TowerSkill,
} from '../../core/records.ts';
import { conform, isRecord } from '../../core/shape.ts';
import { mapList } from '../../data/mapLayouts.ts';
import { talouName, talouSkillConfig } from '../../data/towers.ts';
import { getAttrById } from '../tables.ts';
import type { Step } from './step.ts';

/*
 * Repairs cannons and towers. Damaged records can contain anything, and a piece that is in no table would stop the
 * battle. Everything that can be read is kept: players may have worked on a cannon for months.
 */

const GRADES = 3;
const PEDESTALS = 7;

const isLevel = (type: PieceType, lv: unknown): lv is number =>
  Number.isInteger(lv) &&
  (type === 3
    ? Number(lv) >= 1 && Number(lv) <= GRADES
    : Number(lv) < 100 && getAttrById(cannonId(type, Number(lv))) !== undefined);

/**
 * Returns the level of a piece. If it can't be read, returns the lowest level that has such details, or 0 if there are
 * no details.
 */
function levelOf(type: PieceType, { lv, d }: GridRecord): number {
  const known = isLevel(type, lv) ? lv : 0;
  if (!isRecord(d)) return known;
  if (type === 3) return Math.max(known, 1, Math.min(GRADES, conform([], d.f).length));
  return isStar(known) ? known : 'tf' in d ? FIRST_GOD : FIRST_STAR;
}

/** Returns the piece in a list, or an empty list if there is no valid piece. */
function readPiece<P extends GridRecord>(type: PieceType, piece: P): P[] {
  const lv = isRecord(piece) ? levelOf(type, piece) : 0;
  return lv > 0 ? [{ ...piece, lv }] : [];
}

function typeOf(piece: MapRecord): PieceType {
  const { type, d } = conform<Partial<MapRecord>>({}, piece);
  if (type === 1 || type === 2 || type === 3) return type;
  return isRecord(d) && 't' in d ? 3 : 1;
}

const readMap = (list: unknown): MapRecord[] =>
  conform<MapRecord[]>([], list).flatMap((piece) =>
    readPiece(typeOf(piece), piece).map((read) => ({ ...read, type: typeOf(read) })),
  );

const isPlaced = ({ x, y }: MapRecord): boolean =>
  Number.isInteger(x) && Number.isInteger(y) && mapList.some(({ col, row }) => x >= 0 && x < col && y >= 0 && y < row);

function readBoards(boxData: BoxData): void {
  const map = readMap(boxData.mapBox);
  boxData.mapBox = map.filter(isPlaced);
  // Pieces without a valid position go back to the merge grid.
  const unplaced = map.filter((piece) => !isPlaced(piece));
  for (const type of [1, 2, 3] as const) {
    const returned = unplaced.filter((piece) => piece.type === type).map(({ type: _, x, y, ...piece }) => piece);
    boxData[`haveBoxType${type}`] = [
      ...boxData[`haveBoxType${type}`].flatMap((piece) => readPiece(type, piece)),
      ...returned,
    ];
  }
  for (const lineUp of ['sltBoxs', 'mwBoxs'] as const) {
    if (boxData[lineUp] !== undefined) boxData[lineUp] = readMap(boxData[lineUp]).filter(isPlaced);
  }
  Reflect.deleteProperty(boxData, 'haveBoxTypeundefined');
}

/** Reads a skill of a tower. Unreadable parts become the skill `instead` and the lowest value. */
function readSkill(read: unknown, use: 0 | 1, instead: number): TowerSkill {
  const [id, value] = conform<unknown[]>([], read);
  const skill = talouSkillConfig[Number(id)] ? Number(id) : instead;
  return [skill, conform(talouSkillConfig[skill][use][0], value as number)];
}

function repairTower(lv: number, tower: TowerRecord): void {
  const { t, z, f, n } = tower;
  if (!talouName[t]) tower.t = z ? 1 + Math.floor(readSkill(z, 0, 0)[0] / 3) : 0;
  if (z !== undefined) tower.z = readSkill(z, 0, 3 * Math.max(0, tower.t - 1));
  // There is one side skill for each grade.
  if (f !== undefined) tower.f = (Array.isArray(f) ? f : Array(lv).fill(0)).map((skill) => readSkill(skill, 1, 0));
  if (n !== undefined) tower.n = conform(0, n);
}

function repairCannon(lv: number, cannon: StarCannonRecord): void {
  const { tf = ZERO, ...fresh } = newStarCannon(lv, 0, () => 0);
  Object.assign(cannon, { ...fresh, ...conform<object>({ ...fresh, tf, eq: '', dz: 0, fq: '' }, cannon) });
  if (!(Number.isInteger(cannon.dz) && cannon.dz! >= 0 && cannon.dz! < PEDESTALS)) delete cannon.dz;
}

function repairDetail(type: PieceType, { lv, d }: GridRecord): void {
  if (!isRecord(d)) return;
  if (type === 3) repairTower(lv, d as TowerRecord);
  else if (isStar(lv)) repairCannon(lv, starDetail(d)!);
}

const serialOf = ({ d }: GridRecord): number => conform(0, starDetail(d)?.i);

/** Gives every star cannon its details and a unique serial number. Some old saves use a number twice. */
export const pieces: Step = ({ boxData, userData, researchData }) => {
  readBoards(boxData);
  const { sltBoxs = [], mwBoxs = [] } = boxData;
  const records = [...allPieces(boxData).map(({ record }) => record), ...sltBoxs, ...mwBoxs];
  userData.NV = Math.max(userData.NV, ...records.map(serialOf));

  const kinds = researchData.research3;
  // In old saves the strengthening level belongs to the kind of cannon.
  const strengthened = new Map(kinds.map(({ id, lv }) => [id, decodeNum(conform(ZERO, lv))]));
  const usedSerials = new Set([0]);
  const nextSerial = (): number => ++userData.NV;
  for (const { type, record } of allPieces(boxData)) {
    repairPiece(type, record, nextSerial, strengthened.get(cannonId(type, record.lv)));
    repairDetail(type, record);
    if (type === 3 || !isStar(record.lv)) continue;
    if (usedSerials.has(serialOf(record))) starDetail(record.d)!.i = nextSerial();
    usedSerials.add(serialOf(record));
  }
  researchData.research3 = kinds.map(({ id }) => ({ id }));
};
