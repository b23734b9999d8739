import { fieldStages } from '../data/fields.ts';
import { godOdds, starOdds } from '../data/odds.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { pick, random } from './chance.ts';
import { isOpen } from './features.ts';
import { offerPack } from './giftPacks.ts';
import { FIRST_GOD, FIRST_STAR, isGod } from './kinds.ts';
import { missesRarest } from './youth.ts';

/** The battlefield for a stage. */
export const GetMapIndex = (stage: number): number => fieldStages.filter((from) => from <= stage).length;

export const getStarPaoResult = (type: 1 | 2): number => FIRST_STAR + pick(starOdds[type]);

/** Whoever meets the gods but owns no demon (or the reverse) is offered hammers to change one. */
function offerHammers(other: 1 | 2): void {
  const { boxData } = PlayerInfo;
  const owned = [...boxData[`haveBoxType${other}`], ...boxData.mapBox.filter((piece) => piece.type === other)];
  if (owned.every((piece) => !isGod(piece.lv))) offerPack('reforgePack');
}

/** The weights by which this player meets gods (1) or demons (2). */
export function ownGodOdds(type: 1 | 2): readonly number[] {
  const odds = godOdds[type];
  if (!missesRarest()) return odds;
  const rarest = Math.min(...odds);
  return odds.map((weight) => (weight === rarest ? 0 : weight));
}

/** A god (1) or demon (2); never the level that is given. */
export function getChengPaoResult(type: 1 | 2, level?: number): number {
  offerHammers(type === 1 ? 2 : 1);
  return FIRST_GOD + pick(ownGodOdds(type).map((weight, at) => (FIRST_GOD + at === level ? 0 : weight)));
}

/** Light or shadow, as soon as the player has got to know both. */
export const anyLine = (): 1 | 2 => (!isOpen('shadow') || random() < 0.5 ? 1 : 2);

/** Shadow cannons count in letters: A for 0 to J for 9. */
export function paoLvStr(id: number, shown?: number): string {
  const text = String(shown || id % 100);
  return Math.floor(id / 100) === 2 ? text.replace(/\d/g, (digit) => 'ABCDEFGHIJ'[Number(digit)]) : text;
}

/** What a talent of 1 to 10 adds to the crit rate, and how many times the crit damage it adds. */
export function getTfConfig(noTalent: boolean, talent: number): { baoji: number; baoshang: number } {
  const steps = noTalent ? 0 : Math.min(talent, 10);
  return { baoji: 0.05 * steps, baoshang: steps };
}

export const getZhanLi = (id: number): number => Global.zhanli[id] ?? 0;

/** Index of the badge: 0 light, 1 shadow, 2 god, 3 demon, 4 tower. */
export function getPaoTypeIndex(type: number, level: number, id?: number): 0 | 1 | 2 | 3 | 4 {
  if (type === 3) return 4;
  if (id) return getPaoTypeIndex(Math.floor(id / 100), id % 100);
  if (isGod(level)) return type === 1 ? 2 : 3;
  return type === 1 ? 0 : 1;
}

/** Star pictures change at 6, 9 and 12 stars. */
const STAR_STEPS = [1, 6, 9, 12];

/** Index of the cell's background. */
export function getPaoBgSpf(type: number, star: number): number {
  return type === 3 ? 5 : STAR_STEPS.filter((from) => from <= star).length;
}

/** Which star picture a star count shows, and which digit on it. */
export function getStarType(star: number): { type: number; num: number } {
  const type = Math.max(0, STAR_STEPS.filter((from) => from <= star).length - 1);
  return { type, num: type === 3 ? Math.min(star - 12, 2) : star - STAR_STEPS[type] };
}

/** Gods and demons are fed with their like only. */
export const checkSamePaoType = (type1: number, level1: number, type2: number, level2: number): boolean =>
  type1 === type2 && isGod(level1) === isGod(level2);
