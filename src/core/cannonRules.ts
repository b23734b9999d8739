import { fieldStages } from '../data/fields.ts';
import { godOdds, starOdds } from '../data/odds.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { excludesRarest } from './accountOdds.ts';
import { FIRST_GOD, FIRST_STAR, isGod } from './cannonKinds.ts';
import { pick, random } from './chance.ts';
import { isOpen } from './features.ts';
import { offerPack } from './giftPacks.ts';

/** Returns the index of the battlefield for a stage. */
export const GetMapIndex = (stage: number): number => fieldStages.filter((from) => from <= stage).length;

/** Draws the level of a new star cannon. */
export const getStarPaoResult = (type: 1 | 2): number => FIRST_STAR + pick(starOdds[type]);

/** Offers the hammer pack if the player owns no god (`other` is 1) or no demon (2). */
function offerHammerPack(otherType: 1 | 2): void {
  const { boxData } = PlayerInfo;
  const owned = [...boxData[`haveBoxType${otherType}`], ...boxData.mapBox.filter((piece) => piece.type === otherType)];
  if (owned.every((piece) => !isGod(piece.lv))) offerPack('reforgePack');
}

/** Weights of the gods (1) or demons (2) in this player's draws. */
export function playerGodOdds(type: 1 | 2): readonly number[] {
  const odds = godOdds[type];
  if (!excludesRarest()) return odds;
  const rarest = Math.min(...odds);
  return odds.map((weight) => (weight === rarest ? 0 : weight));
}

/** Draws the level of a god (1) or demon (2), but never `level`. */
export function getChengPaoResult(type: 1 | 2, level?: number): number {
  offerHammerPack(type === 1 ? 2 : 1);
  return FIRST_GOD + pick(playerGodOdds(type).map((weight, at) => (FIRST_GOD + at === level ? 0 : weight)));
}

/** Returns a random cannon type, light or shadow. Shadow cannons have to be unlocked first. */
export const randomCannonType = (): 1 | 2 => (!isOpen('shadow') || random() < 0.5 ? 1 : 2);

/** Draws the level of a light or shadow cannon from a chest, from 5 to 10. */
export const randomChestLevel = (): number => 5 + Math.floor(6 * random());

/** Formats a cannon's level. Shadow cannons show letters instead of digits: A for 0 to J for 9. */
export function paoLvStr(id: number, shown?: number): string {
  const text = String(shown || id % 100);
  return Math.floor(id / 100) === 2 ? text.replace(/\d/g, (digit) => 'ABCDEFGHIJ'[Number(digit)]) : text;
}

/** Returns the bonus of a talent from 1 to 10: added crit rate, and added multiples of the crit damage. */
export function getTfConfig(noTalent: boolean, talent: number): { baoji: number; baoshang: number } {
  const steps = noTalent ? 0 : Math.min(talent, 10);
  return { baoji: 0.05 * steps, baoshang: steps };
}

export const getZhanLi = (id: number): number => Global.zhanli[id] ?? 0;

/** Returns the index of the type badge: 0 light, 1 shadow, 2 god, 3 demon, 4 tower. */
export function getPaoTypeIndex(type: number, level: number, id?: number): 0 | 1 | 2 | 3 | 4 {
  if (type === 3) return 4;
  if (id) return getPaoTypeIndex(Math.floor(id / 100), id % 100);
  if (isGod(level)) return type === 1 ? 2 : 3;
  return type === 1 ? 0 : 1;
}

/** Numbers of stars from which the next star picture is used. */
const STAR_STEPS = [1, 6, 9, 12];

/** Returns the index of a cell's background. */
export function getPaoBgSpf(type: number, star: number): number {
  return type === 3 ? 5 : STAR_STEPS.filter((from) => from <= star).length;
}

/** Returns which star picture to show for a number of stars, and which digit to write on it. */
export function getStarType(star: number): { type: number; num: number } {
  const type = Math.max(0, STAR_STEPS.filter((from) => from <= star).length - 1);
  return { type, num: type === 3 ? Math.min(star - 12, 2) : star - STAR_STEPS[type] };
}

/** Returns whether two cannons belong to the same line: light, shadow, gods or demons. */
export const checkSamePaoType = (type1: number, level1: number, type2: number, level2: number): boolean =>
  type1 === type2 && isGod(level1) === isGod(level2);
