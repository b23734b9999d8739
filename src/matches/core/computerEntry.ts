import { CANNON, exclusiveKinds, matchRoads } from '../../data/matches.ts';
import { matchSkills, matchTechs, SKILL, TECH } from '../../data/matchSkills.ts';
import { type Entry, MAX_EXCLUSIVE_LEVEL, SKILL_SLOTS, TECH_SLOTS } from './entry.ts';

/** The player that the computer opponent is adapted to. */
export interface PlayerProfile {
  entry: Entry;
  /** Match level. */
  level: number;
  /** Number of skills that the player owns. */
  skills: number;
}

const MAX_SKILLS = 21;
/** Skills that the computer can always choose from. */
const FIRST_SKILLS: readonly number[] = [SKILL.harass, SKILL.clouds, SKILL.misfire, SKILL.shackles];
const STRONG_SKILLS = [
  SKILL.incite,
  SKILL.spines,
  SKILL.inspire,
  SKILL.gatherSpirit,
  SKILL.dragonMight,
  SKILL.dreamBack,
  SKILL.poisonLore,
];
/** Weak skills, and the difficulty from which the computer avoids them. */
const WEAK_SKILLS: readonly (readonly [from: number, skills: readonly number[]])[] = [
  [0, [SKILL.recruit, SKILL.throttle, SKILL.cleanse, SKILL.trap, SKILL.alliance, SKILL.tamper]],
  [2, [SKILL.clouds, SKILL.heal]],
  [6, [SKILL.harass, SKILL.misfire]],
  [9, [SKILL.trample, SKILL.guard, SKILL.rally, SKILL.shareWealth]],
  [11, [SKILL.windfall]],
];

const without = (techs: readonly number[], ...excluded: number[]) => techs.filter((id) => !excluded.includes(id));
const { stagnation, sunChase, smog, dullness, focus } = TECH;
/** Technologies that the computer chooses from. Higher difficulties use the shorter lists. */
const TECHS = without(Object.values(TECH), stagnation, sunChase, smog, dullness, focus);
const GOOD_TECHS = without(TECHS, TECH.split, TECH.heavyBlow, TECH.deadly, TECH.mutation, TECH.softening);
const BEST_TECHS = without(GOOD_TECHS, TECH.musket, TECH.hunt, TECH.amends);

const PHOENIX = exclusiveKinds.indexOf(CANNON.phoenix);

export const difficultyOf = (stars: number): number => Math.floor(stars / 10);

type Random = () => number;

const randomBelow = (count: number, random: Random): number => Math.floor(random() * count);

const takeRandom = <T>(list: T[], random: Random): T => list.splice(randomBelow(list.length, random), 1)[0];

/** Adds random candidates until `count` ids are chosen, and returns all of them in random order. */
function completeChoice(
  first: readonly number[],
  candidates: readonly number[],
  count: number,
  random: Random,
): number[] {
  const chosen = [...first];
  const left = candidates.filter((id) => !first.includes(id));
  while (chosen.length < count && left.length > 0) chosen.push(takeRandom(left, random));
  return Array.from({ length: chosen.length }, () => takeRandom(chosen, random));
}

/** Returns the skills that the computer owns: a few more than the player at higher difficulties. */
function drawOwnedSkills(playerSkills: number, hard: number, random: Random): number[] {
  const others = Object.keys(matchSkills)
    .map(Number)
    .filter((id) => !FIRST_SKILLS.includes(id));
  const owned = [...FIRST_SKILLS];
  while (owned.length < Math.min(MAX_SKILLS, playerSkills + hard)) owned.push(takeRandom(others, random));
  return owned;
}

const usesLastSkillSlot = (level: number, hard: number, random: Random): boolean =>
  (level > 40 && random() < (level - 40) / 10) || (hard > 10 && (level > 35 || (level > 25 && random() < 0.7)));

function usesStrongSkills(hard: number, random: Random): boolean {
  const chance = hard > 9 ? 0.07 * hard : hard > 5 ? 0.04 * hard : 0;
  return chance > 0 && random() < chance;
}

/** Removes the skills that are too weak for the difficulty, but leaves at least three. */
function withoutWeakSkills(skills: readonly number[], hard: number): readonly number[] {
  let left = skills;
  for (const id of WEAK_SKILLS.flatMap(([from, ids]) => (hard >= from ? ids : []))) {
    if (left.length > 3) left = left.filter((one) => one !== id);
  }
  return left;
}

function usesGatherSpirit(hard: number, random: Random): boolean {
  const luck = random();
  return hard >= 14 || (hard >= 12 && luck < 0.7) || (hard >= 11 && luck < 0.5) || (hard >= 10 && luck < 0.3);
}

function chooseSkills({ entry, level, skills }: PlayerProfile, random: Random): number[] {
  const hard = difficultyOf(entry.lv);
  const owned = drawOwnedSkills(skills, hard, random);
  const count = usesLastSkillSlot(level, hard, random) ? SKILL_SLOTS : SKILL_SLOTS - 1;
  const candidates = usesStrongSkills(hard, random) ? STRONG_SKILLS : withoutWeakSkills(owned, hard);
  const first = usesGatherSpirit(hard, random) ? [SKILL.shackles, SKILL.gatherSpirit] : [SKILL.shackles];
  return completeChoice(first, candidates, count, random);
}

/** Returns how many technologies the computer uses, and which ones it can choose from. */
function techChoice(
  { lv, bd, zs }: Entry,
  computerLevel: number,
  random: Random,
): { count: number; candidates: readonly number[] } {
  const hard = difficultyOf(lv);
  const playerTechs = bd.filter((id) => id > 0);
  const count = playerTechs.length;
  const softening = zs[PHOENIX] > 0 || playerTechs.includes(TECH.blast) ? [TECH.softening] : [];
  if (count > 2 && lv < 20 && random() < 0.3) return { count: count - 1, candidates: TECHS };
  if (hard > 4 && hard <= 7 && computerLevel < 40) return { count: 4, candidates: TECHS };
  if (hard > 7 && hard <= 10 && computerLevel < 50) return { count: 5, candidates: [...GOOD_TECHS, ...softening] };
  if (hard > 10 || computerLevel >= 50) return { count: TECH_SLOTS, candidates: [...BEST_TECHS, ...softening] };
  return { count, candidates: TECHS };
}

/** Returns the technologies that the computer always uses. */
function firstTechs(count: number, hard: number): number[] {
  const { toughen, whip, gunpowder, greed } = TECH;
  if (count < 3 && hard < 1) return [toughen, whip];
  if (count < 3 && hard < 2) return [whip, gunpowder];
  return hard > 8 ? [toughen, whip, gunpowder, greed] : [toughen, whip, gunpowder];
}

function chooseTechs(player: Entry, computerLevel: number, random: Random): number[] {
  const { count, candidates } = techChoice(player, computerLevel, random);
  return completeChoice(firstTechs(count, difficultyOf(player.lv)), candidates, count, random);
}

/** Returns how many levels the exclusive cannons get in addition to their first ones. */
function drawExtraLevels(hard: number, random: Random): number {
  if (hard > 10) return Math.floor(21 * random() + 10);
  if (hard > 7) return Math.floor(16 * random() + 5);
  return hard > 4 ? randomBelow(11, random) : 0;
}

/** Returns the levels of the dragon, turtle, phoenix and tiger. */
function chooseExclusives(skills: readonly number[], techs: readonly number[], hard: number, random: Random): number[] {
  const poisons = techs.includes(TECH.venom) || skills.includes(SKILL.poisonLore);
  const levels = [1, 0, poisons ? 1 : 0, 0];
  // Chance of skipping each of them: turtles and tigers are rare.
  const skipped = [0, 0.9, 0, 0.8];
  let extra = drawExtraLevels(hard, random);
  while (extra > 0) {
    const index = randomBelow(exclusiveKinds.length, random);
    if (random() < skipped[index]) continue;
    levels[index]++;
    extra--;
  }
  return levels.map((level) => Math.min(MAX_EXCLUSIVE_LEVEL, level));
}

/** Returns the helper technology of each slot, joined by "_". Only computers with all skill slots have helpers. */
function chooseHelpers(
  skills: readonly number[],
  techs: readonly number[],
  computerLevel: number,
  random: Random,
): string {
  const left = Object.keys(matchTechs)
    .map(Number)
    .filter((id) => !techs.includes(id));
  const helps = (slot: number) => skills.length === SKILL_SLOTS && computerLevel >= 50 + 10 * slot;
  return Array.from({ length: TECH_SLOTS }, (_, slot) => (helps(slot) ? takeRandom(left, random) : 0)).join('_');
}

/**
 * Generates the loadout of the computer opponent, about as strong as the player's. The same random numbers must always
 * produce the same loadout, so the order of the draws matters.
 */
export function makeComputerEntry(player: PlayerProfile, random: Random): Entry {
  const { entry, level } = player;
  const hard = difficultyOf(entry.lv);
  const computerLevel = Math.min(100, level + Math.floor(30 * random() - 15));
  const skill = chooseSkills(player, random);
  const techs = chooseTechs(entry, computerLevel, random);
  const skin = () => randomBelow(5, random);
  return {
    name: `玩家${Math.floor(2054481 * random() + 1000000)}`,
    map: { path: matchRoads[hard > 1 ? Math.floor(7 * random() + 2) : randomBelow(9, random)] },
    pf: { bg: skin(), road: skin(), fk: skin(), stone: skin() },
    lv: Math.max(1, entry.lv + Math.floor(16 * random() - 8)),
    skill,
    bd: Array.from({ length: TECH_SLOTS }, (_, slot) => techs[slot] ?? 0),
    zs: chooseExclusives(skill, techs, hard, random),
    zz: chooseHelpers(skill, techs, computerLevel, random),
  };
}
