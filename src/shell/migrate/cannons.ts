import { newRunes } from '../../core/defaults.ts';
import { decodeNum, ZERO } from '../../core/encoding.ts';
import { addKind } from '../../core/kinds.ts';
import { ownPieces, repairPiece } from '../../core/pieces.ts';
import type { BoxData, GridRecord, MapRecord, PieceType, StarCannonRecord } from '../../core/records.ts';
import { conform, isRecord } from '../../core/shape.ts';
import { researchType } from '../../data/technologies.ts';
import { getAttrById } from '../tables.ts';
import type { Step } from './step.ts';

export const research: Step = ({ researchData }) => {
  for (const line of ['research1', 'research2', 'research3'] as const) {
    researchData[line] = researchData[line].filter((kind) => isRecord(kind) && getAttrById(Number(kind.id)));
    for (const kind of researchData[line]) delete (kind as { skill?: unknown }).skill;
  }
  const { research4 } = researchData;
  // The first technology came later than the next nine, the last one after them all.
  if (research4.length === 9) research4.unshift(ZERO);
  researchData.research4 = researchType.map((_, row) => conform(ZERO, research4[row]));
};

/** The screens rely on the full set of runes and slots. */
export const runes: Step = ({ stoneData }) => {
  const { haveStone, stoneUsed } = newRunes();
  stoneData.haveStone = haveStone.map((rune) => stoneData.haveStone.find(({ id }) => id === rune.id) ?? rune);
  stoneData.stoneUsed = stoneUsed.map((row, y) => row.map((slot, x) => conform(slot, stoneData.stoneUsed[y]?.[x])));
};

/** Damaged records may hold anything; a piece that no table knows would stop the battle. */
const isPiece = (type: PieceType) => (it: GridRecord) =>
  isRecord(it) &&
  Number.isInteger(it.lv) &&
  (type === 3 ? it.lv >= 1 && it.lv <= 3 : it.lv < 100 && getAttrById(100 * type + it.lv) !== undefined);

const isOnMap = (it: MapRecord): boolean =>
  isRecord(it) && Number.isInteger(it.x) && Number.isInteger(it.y) && isPiece(it.type)(it);

function dropDamaged(boxData: BoxData): void {
  boxData.mapBox = boxData.mapBox.filter(isOnMap);
  boxData.haveBoxType1 = boxData.haveBoxType1.filter(isPiece(1));
  boxData.haveBoxType2 = boxData.haveBoxType2.filter(isPiece(2));
  boxData.haveBoxType3 = boxData.haveBoxType3.filter(isPiece(3));
  for (const lineUp of ['sltBoxs', 'mwBoxs'] as const) {
    if (boxData[lineUp] !== undefined) boxData[lineUp] = conform<MapRecord[]>([], boxData[lineUp]).filter(isOnMap);
  }
  delete boxData.haveBoxTypeundefined;
}

const serialOf = ({ d }: GridRecord): number => Number((d as StarCannonRecord | undefined)?.i) || 0;

/** Every star cannon gets its detail and a serial number of its own: some old saves gave one twice. */
export const pieces: Step = ({ boxData, userData, researchData }) => {
  dropDamaged(boxData);
  const { sltBoxs = [], mwBoxs = [] } = boxData;
  const records = [...ownPieces(boxData).map(({ record }) => record), ...sltBoxs, ...mwBoxs];
  userData.NV = Math.max(userData.NV, ...records.map(serialOf));

  const kinds = researchData.research3;
  // Star cannons were once strengthened by kind.
  const strengthened = new Map(kinds.map(({ id, lv }) => [id, decodeNum(conform(ZERO, lv))]));
  const taken = new Set([0]);
  const nextSerial = (): number => ++userData.NV;
  for (const { type, record } of ownPieces(boxData)) {
    repairPiece(type, record, nextSerial, strengthened.get(100 * type + record.lv));
    if (type === 3 || record.lv <= 12) continue;
    if (taken.has(serialOf(record))) (record.d as StarCannonRecord).i = nextSerial();
    taken.add(serialOf(record));
  }
  researchData.research3 = kinds.map(({ id }) => ({ id }));
};

export const firstGame: Step = ({ userData, boxData }) => {
  if (!userData.firstGame) return;
  userData.firstGame = userData.firstGameGuideStep <= 0 && userData.bestStage <= 0;
  if (!userData.firstGame) return;
  boxData.haveBoxType1 = [{ lv: 1 }];
  boxData.mapBox = [];
};

const STRONG_BUILDING = [4, 5, 6, 7];

/** Who never builds level 1 again has no use for the old ones: nothing would merge with them. */
export const strongBuilding: Step = ({ researchData, boxData }) => {
  const chances = STRONG_BUILDING.map((row) =>
    Math.round(decodeNum(researchData.research4[row]) * Number(researchType[row].num)),
  );
  if (chances.reduce((sum, chance) => sum + chance) < 100) return;
  for (const cannon of [...boxData.haveBoxType1, ...boxData.haveBoxType2]) cannon.lv = Math.max(2, cannon.lv);
};

/** What the player owns is nothing new to him. */
export const kinds: Step = ({ researchData, boxData }) => {
  for (const { type, record } of ownPieces(boxData)) if (type !== 3) addKind(researchData, type, record.lv);
};
