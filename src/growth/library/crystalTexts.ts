import { getEquipDesc } from '../../core/crystals.ts';

/** Returns the texts of a crystal: name, type, effect, and the set bonuses for two, three and four of its grade. */
export function crystalTexts(kind: number, grade: number) {
  const { name, type, desc, buff2, buff3, buff4 } = getEquipDesc(kind, grade)!;
  return {
    name,
    type,
    effect: desc,
    sets: [`暴击伤害加成${buff2}`, `暴击率加成${buff3}`, `额外伤害加成${buff4}`] as const,
  };
}
