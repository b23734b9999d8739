import type { Crystal, CrystalSet } from '../contracts/global.ts';
import { crystals } from '../data/crystals.ts';
import { ITEM } from '../data/itemIds.ts';
import { percent } from './percent.ts';

/** Parses a cannon's four crystal slots, such as "3_n_0_n" ("n" is empty). Skips anything invalid in damaged saves. */
export function equipStrToList(text: string | undefined): Crystal[] {
  return String(text)
    .split('_')
    .slice(0, 4)
    .map((grade, slot) => ({ id: ITEM.soulCrystal + slot, lv: Number.parseInt(grade, 10) }))
    .filter(({ lv }) => lv >= 0);
}

export const getEquipSingleBuff = (id: number, grade: number): number => crystals[id]?.values[grade] ?? 0;

/** Bonuses of 2, 3 and 4 crystals of the same grade: crit damage, crit rate and damage. */
const SETS: Record<number, (grade: number) => number> = {
  2: (grade) => (grade + 1) / 2,
  3: (grade) => (1 + 2 * grade) / 100,
  4: (grade) => (1 + 4 * grade) / 100,
};

export const getEquipBuffConfig = (pieces: number, grade: number): number => SETS[pieces]?.(grade) ?? 0;

/**
 * Returns the bonuses of the largest group of equal grades. With two pairs, both add their crit damage, and the lower
 * grade comes first.
 */
export function getEquipTzBuff(list: readonly Crystal[]): CrystalSet {
  const set: CrystalSet = { type: 0, lv1: 0, lv2: 0, buff1: 0, buff2: 0, buff3: 0 };
  const grades = list.map((crystal) => crystal.lv).sort((a, b) => a - b);
  for (const grade of new Set(grades)) {
    const count = grades.filter((other) => other === grade).length;
    if (count === 2 && set.type === 2) set.lv2 = grade;
    if (count <= set.type) continue;
    set.type = count;
    set.lv1 = grade;
  }
  set.type ||= 1;
  if (set.type >= 2) set.buff1 = getEquipBuffConfig(2, set.lv1);
  if (set.lv2 > 0) set.buff1 += getEquipBuffConfig(2, set.lv2);
  if (set.type >= 3) set.buff2 = getEquipBuffConfig(3, set.lv1);
  if (set.type >= 4) set.buff3 = getEquipBuffConfig(4, set.lv1);
  return set;
}

export function getEquipDesc(
  id: number,
  grade: number,
): { name: string; type: string; desc: string; buff2: string; buff3: string; buff4: string } | null {
  const crystal = crystals[id];
  if (!crystal) return null;
  return {
    name: `${crystal.type}晶体${grade + 1}`,
    type: crystal.type,
    desc: crystal.desc + percent(getEquipSingleBuff(id, grade)),
    buff2: `+${percent(getEquipBuffConfig(2, grade))}`,
    buff3: `+${percent(getEquipBuffConfig(3, grade))}`,
    buff4: `+${percent(getEquipBuffConfig(4, grade))}`,
  };
}

/** Parses a cannon's magic orb: its kind, from 0 to 11, and its level. */
export function getPaoFQByStr(text: string | undefined): { id: number; lv: number } | null {
  const [id, lv] = String(text).split('_').map(Number);
  return id! >= 0 && id! <= 11 && lv! >= 0 ? { id: id!, lv: lv! } : null;
}
