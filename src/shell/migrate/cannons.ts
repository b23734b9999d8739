import { addKind } from '../../core/cannonKinds.ts';
import { newRunes } from '../../core/defaults.ts';
import { decodeNum, ZERO } from '../../core/encoding.ts';
import { allPieces } from '../../core/pieces.ts';
import { conform, isRecord } from '../../core/shape.ts';
import { researchType } from '../../data/technologies.ts';
import { getAttrById } from '../tables.ts';
import type { Step } from './step.ts';

export const research: Step = ({ researchData }) => {
  for (const list of ['research1', 'research2', 'research3'] as const) {
    researchData[list] = researchData[list].filter((kind) => isRecord(kind) && getAttrById(Number(kind.id)));
    for (const kind of researchData[list]) delete (kind as { skill?: unknown }).skill;
  }
  const { research4 } = researchData;
  // Lists of nine come from old saves. The technology that is now the first one was added later, and so was the last.
  if (research4.length === 9) research4.unshift(ZERO);
  researchData.research4 = researchType.map((_, row) => conform(ZERO, research4[row]));
};

/** Completes the runes and slots, because the screens expect all of them. */
export const runes: Step = ({ stoneData }) => {
  const { haveStone, stoneUsed } = newRunes();
  stoneData.haveStone = haveStone.map((rune) => {
    const { num, lv } = { ...rune, ...stoneData.haveStone.find(({ id }) => id === rune.id) };
    return { ...rune, num, lv };
  });
  // An unreadable slot is closed, and opens again at its stage.
  const isCode = (code: unknown) => Number.isInteger(code) && Number(code) >= -3 && Number(code) < haveStone.length;
  stoneData.stoneUsed = stoneUsed.map((row, y) =>
    row.map((slot, x) => (isCode(stoneData.stoneUsed[y]?.[x]) ? stoneData.stoneUsed[y][x] : slot)),
  );
};

/** Restarts a first game that was left at its very beginning, with a single cannon. A later one counts as finished. */
export const firstGame: Step = ({ userData, boxData }) => {
  if (!userData.firstGame) return;
  userData.firstGame = userData.firstGameGuideStep <= 0 && userData.bestStage <= 0;
  if (!userData.firstGame) return;
  boxData.haveBoxType1 = [{ lv: 1 }];
  boxData.mapBox = [];
};

/** Technologies that raise the chance to build a cannon of a higher level. */
const STRONG_BUILDING = [4, 5, 6, 7];

/** Raises cannons of level 1 if the player no longer builds that level: there would be nothing to merge them with. */
export const strongBuilding: Step = ({ researchData, boxData }) => {
  const chances = STRONG_BUILDING.map((row) =>
    Math.round(decodeNum(researchData.research4[row]) * Number(researchType[row].num)),
  );
  if (chances.reduce((sum, chance) => sum + chance) < 100) return;
  for (const cannon of [...boxData.haveBoxType1, ...boxData.haveBoxType2]) cannon.lv = Math.max(2, cannon.lv);
};

/** Marks all kinds of cannons that the player owns as known. */
export const kinds: Step = ({ researchData, boxData }) => {
  for (const { type, record } of allPieces(boxData)) if (type !== 3) addKind(researchData, type, record.lv);
};
