/*
 * Writes the titles and texts that the screen's tooltips show for a cannon's skills, level bonus,
 * talent and orb. The describing functions all take just the cannon, so the screen can hand any of
 * them to one helper, which reads the cannon at the time of the tap.
 */
import { cannonId, isGod } from '../../core/cannonKinds.ts';
import { getTfConfig } from '../../core/cannonRules.ts';
import { bookConfig } from '../../data/items.ts';
import { breakthroughDesc, godTalentDesc, skillDesc, skillName, starTalentDesc } from '../../data/skillTexts.ts';
import { Main } from '../../singletons.ts';
import { milestonesOf } from '../research/cannonLevels.ts';
import { orbOf } from './orbs.ts';
import type { StarCannon } from './starCannons.ts';
import { talentOf } from './talentAndPedestal.ts';

/** Red that is readable on the dark background of tooltips. */
const RED = '#FF4D3D';

/** Returns the description of the cannon's talent, with its values in the given colour. */
export function talentText({ lv, d }: StarCannon, colour?: string): string {
  const talent = talentOf(d);
  // Gods use a tenth of the talent level as their value: level 25 gives 2.5.
  if (isGod(lv)) return godTalentDesc(talent / 10, colour);
  const { baoji, baoshang } = getTfConfig(false, talent);
  // Rounding removes floating-point remainders: 100 * 0.07 is 7.000000000000001 and becomes 7.
  return starTalentDesc(Math.round(100 * baoji), 100 * baoshang, colour);
}

/**
 * The screen spreads this pair into the tooltip's arguments, so the title must come first.
 */
type SkillTexts = [title: string, text: string];

export function describeMainSkill({ type, lv }: StarCannon): SkillTexts {
  const id = cannonId(type, lv);
  const skill = Number(Main.getAttrById(id)!.skill);
  const breakthrough = breakthroughDesc(id);
  // An empty breakthrough text adds nothing, not even its heading.
  return [
    `${isGod(lv) ? '' : '高级'}${skillName(skill)}`,
    skillDesc(skill, true) + (breakthrough && `\n\n【突破后】${breakthrough}`),
  ];
}

export function describeLevelBonus({ strength }: StarCannon): SkillTexts {
  const { next, damage } = milestonesOf(strength);
  return [
    '被动',
    `等级${strength}：提升攻击力${Main.getPaoLvDamage(strength - 1)}%\n达到等级${next}可提升攻击力${damage}%`,
  ];
}

export const describeTalent = (cannon: StarCannon): SkillTexts => [
  `天赋（${talentOf(cannon.d)}级）`,
  `${talentText(cannon)}\n\n<color=${RED}>可通过“镶嵌功能”升级</c>`,
];

/**
 * The screen calls this without checking the stars, so the text for a missing orb also names the
 * nine stars needed.
 */
export function describeOrb({ d }: StarCannon): SkillTexts {
  const orb = orbOf(d);
  if (!orb) return ['暂无法球', '前往通灵书阁，通过学习古书残卷来获得法球，解锁法球需要炮台达到9星'];
  const { name, desc } = bookConfig[orb.id];
  return [`法球·${name}`, desc];
}
