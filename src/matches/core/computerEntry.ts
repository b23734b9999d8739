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

/** Generates the loadout of the computer opponent, about as strong as the player's. */
export function makeComputerEntry({ entry, level, skills: owned }: PlayerProfile, random: () => number): Entry {
  const hard = difficultyOf(entry.lv);
  const randomBelow = (count: number): number => Math.floor(random() * count);
  const takeRandom = <T>(list: T[]): T => list.splice(randomBelow(list.length), 1)[0];
  const shuffled = <T>(list: readonly T[]): T[] => {
    const left = [...list];
    return Array.from({ length: left.length }, () => takeRandom(left));
  };
  const computerLevel = Math.min(100, level + Math.floor(30 * random() - 15));

  function chooseSkills(): number[] {
    const others = Object.keys(matchSkills)
      .map(Number)
      .filter((id) => !FIRST_SKILLS.includes(id));
    let candidates = [...FIRST_SKILLS];
    while (candidates.length < Math.min(MAX_SKILLS, owned + hard)) candidates.push(takeRandom(others));
    const usesLastSlot =
      (level > 40 && random() < (level - 40) / 10) || (hard > 10 && (level > 35 || (level > 25 && random() < 0.7)));
    const count = usesLastSlot ? SKILL_SLOTS : SKILL_SLOTS - 1;
    const strongChance = hard > 9 ? 0.07 * hard : hard > 5 ? 0.04 * hard : 0;
    if (strongChance > 0 && random() < strongChance) candidates = [...STRONG_SKILLS];
    else {
      for (const id of WEAK_SKILLS.flatMap(([from, ids]) => (hard >= from ? ids : []))) {
        if (candidates.length > 3) candidates = candidates.filter((one) => one !== id);
      }
    }
    const chosen: number[] = [SKILL.shackles];
    const luck = random();
    if (hard >= 14 || (hard >= 12 && luck < 0.7) || (hard >= 11 && luck < 0.5) || (hard >= 10 && luck < 0.3)) {
      chosen.push(SKILL.gatherSpirit);
    }
    const left = candidates.filter((id) => !chosen.includes(id));
    while (chosen.length < count && left.length > 0) chosen.push(takeRandom(left));
    return shuffled(chosen);
  }

  function chooseTechs(): number[] {
    const playerTechs = entry.bd.filter((id) => id > 0);
    const softens = entry.zs[PHOENIX] > 0 || playerTechs.includes(TECH.blast) ? [TECH.softening] : [];
    let count = playerTechs.length;
    let pool = TECHS;
    if (count > 2 && entry.lv < 20 && random() < 0.3) count--;
    else if (hard > 4 && hard <= 7 && computerLevel < 40) count = 4;
    else if (hard > 7 && hard <= 10 && computerLevel < 50) [count, pool] = [5, [...GOOD_TECHS, ...softens]];
    else if (hard > 10 || computerLevel >= 50) [count, pool] = [TECH_SLOTS, [...BEST_TECHS, ...softens]];
    const { toughen, whip, gunpowder, greed } = TECH;
    let chosen: number[] = [toughen, whip, gunpowder];
    if (count < 3 && hard < 1) chosen = [toughen, whip];
    else if (count < 3 && hard < 2) chosen = [whip, gunpowder];
    else if (hard > 8) chosen.push(greed);
    const left = pool.filter((id) => !chosen.includes(id));
    while (chosen.length < count && left.length > 0) chosen.push(takeRandom(left));
    return shuffled(chosen);
  }

  function chooseExclusives(skills: readonly number[], techs: readonly number[]): number[] {
    const poisons = techs.includes(TECH.venom) || skills.includes(SKILL.poisonLore);
    // Dragon, turtle, phoenix, tiger.
    const levels = [1, 0, poisons ? 1 : 0, 0];
    let more = 0;
    if (hard > 10) more = Math.floor(21 * random() + 10);
    else if (hard > 7) more = Math.floor(16 * random() + 5);
    else if (hard > 4) more = randomBelow(11);
    // Chance of skipping each of them: turtles and tigers are rare.
    const skipped = [0, 0.9, 0, 0.8];
    while (more > 0) {
      const index = randomBelow(exclusiveKinds.length);
      if (random() < skipped[index]) continue;
      levels[index]++;
      more--;
    }
    return levels.map((level) => Math.min(MAX_EXCLUSIVE_LEVEL, level));
  }

  function chooseHelpers(skills: readonly number[], techs: readonly number[]): string {
    const left = Object.keys(matchTechs)
      .map(Number)
      .filter((id) => !techs.includes(id));
    const helps = (slot: number) => skills.length === SKILL_SLOTS && computerLevel >= 50 + 10 * slot;
    return Array.from({ length: TECH_SLOTS }, (_, slot) => (helps(slot) ? takeRandom(left) : 0)).join('_');
  }

  const skill = chooseSkills();
  const techs = chooseTechs();
  return {
    name: `玩家${Math.floor(2054481 * random() + 1000000)}`,
    map: { path: matchRoads[hard > 1 ? Math.floor(7 * random() + 2) : randomBelow(9)] },
    pf: { bg: randomBelow(5), road: randomBelow(5), fk: randomBelow(5), stone: randomBelow(5) },
    lv: Math.max(1, entry.lv + Math.floor(16 * random() - 8)),
    skill,
    bd: Array.from({ length: TECH_SLOTS }, (_, slot) => techs[slot] ?? 0),
    zs: chooseExclusives(skill, techs),
    zz: chooseHelpers(skill, techs),
  };
}
