/*
 * Builds an entry for a computer player from that of its opponent. The opponent's `entry.lv` sets
 * a hardness, which together with the levels narrows the pools and raises the counts from which
 * skills and technologies are drawn. Exclusive levels and helper technologies come last because
 * they depend on those choices. All chance comes from the `random` argument, so adding, dropping
 * or reordering a call changes every later draw.
 */
import { exclusiveKinds, matchRoads } from '../../data/matches.ts';
import { matchSkills, matchTechs } from '../../data/matchSkills.ts';
import { type Entry, SKILL_SLOTS, TECH_SLOTS, TOP_EXCLUSIVE } from './entry.ts';

/** The player that the computer pretends to be: about as good as the one whom it meets. */

export interface Challenger {
  entry: Entry;
  /**
   * Separate from `entry.lv`: this one decides slots and helpers, the other the hardness.
   */
  level: number;
  /** Skills that he owns. */
  skills: number;
}

const MOST_SKILLS = 21;
const STRONG_SET = [7, 8, 12, 18, 22, 23, 28];
/** Skills that good players leave at home, from a hardness on. */
const WEAK: readonly (readonly [from: number, skills: readonly number[]])[] = [
  [0, [6, 9, 10, 24, 25, 27]],
  [2, [2, 13]],
  [6, [1, 3]],
  [9, [11, 14, 20, 15]],
  [11, [16]],
];
const ALL_TECHS = [1, 2, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 17, 18, 19, 20, 21, 22, 23];
const GOOD_TECHS = [1, 2, 4, 5, 7, 8, 11, 13, 17, 18, 19, 20, 21, 22];
const BEST_TECHS = [1, 2, 4, 5, 7, 8, 11, 13, 19, 20, 22];

export const hardnessOf = (stars: number): number => Math.floor(stars / 10);

export function makeRival({ entry, level, skills: owned }: Challenger, random: () => number): Entry {
  const hard = hardnessOf(entry.lv);
  const below = (count: number): number => Math.floor(random() * count);
  // Removes what it returns, so repeated draws from one list give no duplicates. The list must not
  // be empty.
  const takeFrom = <T>(list: T[]): T => list.splice(below(list.length), 1)[0];
  const shuffled = <T>(list: readonly T[]): T[] => {
    const left = [...list];
    return Array.from({ length: left.length }, () => takeFrom(left));
  };
  // Shifts the level by -15 to +14, so 90 becomes 75 to 100 after the cap.
  const itsLevel = Math.min(100, level + Math.floor(30 * random() - 15));

  function chooseSkills(): number[] {
    const others = Object.keys(matchSkills)
      .map(Number)
      .filter((id) => id > 4);
    let candidates = [1, 2, 3, 4];
    // Owning 10 skills at hardness 3 gives 13 candidates: the first four and 9 drawn ones.
    while (candidates.length < Math.min(MOST_SKILLS, owned + hard)) candidates.push(takeFrom(others));
    // At level 45 the chance is one half; from 50 on it is certain.
    const grown = level > 40 && random() < (level - 40) / 10;
    const count =
      grown || (hard > 10 && (level > 35 || (level > 25 && random() < 0.7))) ? SKILL_SLOTS : SKILL_SLOTS - 1;
    // Hardness 6 gives a chance of 0.24, hardness 10 gives 0.7, and from 15 on it is certain.
    const strong = hard > 9 ? 0.07 * hard : hard > 5 ? 0.04 * hard : 0;
    if (strong > 0 && random() < strong) candidates = [...STRONG_SET];
    else {
      // Rows add up: hardness 6 drops the skills of the first three. Dropping stops at three
      // candidates, so that some remain to draw from.
      for (const id of WEAK.flatMap(([from, ids]) => (hard >= from ? ids : []))) {
        if (candidates.length > 3) candidates = candidates.filter((one) => one !== id);
      }
    }
    // Skill 4 is always taken, even if it is no longer a candidate. The same holds for 18 below,
    // which hardness 12 adds in 70% of cases.
    const chosen = [4];
    const luck = random();
    if (hard >= 14 || (hard >= 12 && luck < 0.7) || (hard >= 11 && luck < 0.5) || (hard >= 10 && luck < 0.3)) {
      chosen.push(18);
    }
    const left = candidates.filter((id) => !chosen.includes(id));
    while (chosen.length < count && left.length > 0) chosen.push(takeFrom(left));
    return shuffled(chosen);
  }

  function chooseTechs(): number[] {
    const carried = entry.bd.filter((id) => id > 0);
    // The two narrower pools lack 23. It joins them only if the opponent has something in `zs[2]`
    // or carries 13.
    const softens = entry.zs[2] > 0 || carried.includes(13) ? [23] : [];
    let count = carried.length;
    let pool = ALL_TECHS;
    if (count > 2 && entry.lv < 20 && random() < 0.3) count--;
    else if (hard > 4 && hard <= 7 && itsLevel < 40) count = 4;
    else if (hard > 7 && hard <= 10 && itsLevel < 50) [count, pool] = [5, [...GOOD_TECHS, ...softens]];
    else if (hard > 10 || itsLevel >= 50) [count, pool] = [TECH_SLOTS, [...BEST_TECHS, ...softens]];
    const few = count < 3;
    // These are a minimum: an opponent with no technologies still meets a rival with at least two.
    const chosen = few && hard < 1 ? [1, 2] : few && hard < 2 ? [2, 4] : hard > 8 ? [1, 2, 4, 8] : [1, 2, 4];
    const left = pool.filter((id) => !chosen.includes(id));
    while (chosen.length < count && left.length > 0) chosen.push(takeFrom(left));
    return shuffled(chosen);
  }

  function raiseExclusives(skills: readonly number[], techs: readonly number[]): number[] {
    // Level 0 means not owned. The third kind starts owned only alongside technology 19 or skill
    // 28.
    const levels = [1, 0, techs.includes(19) || skills.includes(28) ? 1 : 0, 0];
    let more = 0;
    if (hard > 10) more = Math.floor(21 * random() + 10);
    else if (hard > 7) more = Math.floor(16 * random() + 5);
    else if (hard > 4) more = below(11);
    // Turtles and tigers are rare.
    const skipped = [0, 0.9, 0, 0.8];
    while (more > 0) {
      const at = below(exclusiveKinds.length);
      // A skipped draw costs no point, so the loop goes on until all points are placed. Those
      // above the cap are lost below.
      if (random() < skipped[at]) continue;
      levels[at]++;
      more--;
    }
    return levels.map((level) => Math.min(TOP_EXCLUSIVE, level));
  }

  function chooseHelpers(skills: readonly number[], techs: readonly number[]): string {
    const left = Object.keys(matchTechs)
      .map(Number)
      .filter((id) => !techs.includes(id));
    // With all skill slots filled, level 65 gives helpers in slots 0 and 1, and the rest stay 0.
    const helps = (slot: number) => skills.length === SKILL_SLOTS && itsLevel >= 50 + 10 * slot;
    return Array.from({ length: TECH_SLOTS }, (_, slot) => (helps(slot) ? takeFrom(left) : 0)).join('_');
  }

  const skill = chooseSkills();
  const techs = chooseTechs();
  return {
    name: `玩家${Math.floor(2054481 * random() + 1000000)}`,
    map: { path: matchRoads[hard > 1 ? Math.floor(7 * random() + 2) : below(9)] },
    pf: { bg: below(5), road: below(5), fk: below(5), stone: below(5) },
    lv: Math.max(1, entry.lv + Math.floor(16 * random() - 8)),
    skill,
    bd: Array.from({ length: TECH_SLOTS }, (_, slot) => techs[slot] ?? 0),
    zs: raiseExclusives(skill, techs),
    zz: chooseHelpers(skill, techs),
  };
}
