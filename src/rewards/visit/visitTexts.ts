/*
 * Turns a build into the texts and card contents that the visit window shows. Cannon cards need a
 * damage figure, which is worked out with the runes, technologies, medals and achievements of the
 * visited build, not with those of the current player. The functions for bonuses and the pet
 * return objects whose keys are label names, and the window copies each text to the label of that
 * name.
 */
import type { StoneBuff } from '../../contracts/global.ts';
import { kindOf } from '../../core/cannonKinds.ts';
import { technologyValue } from '../../core/growth.ts';
import { NumMath } from '../../core/numMath.ts';
import { floorWithTolerance, percent } from '../../core/percent.ts';
import { runeValue, updateStoneBuffByName } from '../../core/runeValues.ts';
import { rankOf } from '../../data/matches.ts';
import { type PetKind, petAttr, petColours, petKinds } from '../../data/pets.ts';
import { stoneType } from '../../data/runes.ts';
import { researchType } from '../../data/technologies.ts';
import { Global, Main } from '../../singletons.ts';
import { kindLook } from '../../ui/pieceView.ts';
import type { Build, UpgradedCannon } from './build.ts';
import type { UpgradeLook } from './upgradeCard.ts';

/** Factor on a cannon's damage for each of its levels. */
const DAMAGE_PER_LEVEL = 1.07;
/** Indexes of the technologies that strengthen light and shadow cannons. */
const DAMAGE_TECHNOLOGIES = { cannon: 8, magic: 9 };

/** Returns a function that calculates the damage of a cannon with all bonuses of the build. */
function damageIn({ stone, research, medal, aBuff, qBuff }: Build): (cannon: UpgradedCannon) => string {
  // Starts each key of the global rune bonuses at 0 in a new object, so that the runes of this
  // build are summed apart from the player's own.
  const runes = Object.fromEntries(Object.keys(Global.stoneBuff).map((key) => [key, 0])) as unknown as StoneBuff;
  for (const { id, lv } of stone) updateStoneBuffByName({ ...stoneType[id], lv }, runes);
  const achievements = aBuff.ad * aBuff.diamond * aBuff.sign * aBuff.onLine * aBuff.add;
  // All bonuses multiply. `qBuff` and the rune bonuses are fractions, while technologies and
  // medals are percentages and are divided by 100: a `qBuff` of 0.1 and a medal of 50 give 1.1 *
  // 1.5 = 1.65.
  const factorOf = (type: 'cannon' | 'magic') =>
    achievements *
    (1 + qBuff) *
    (1 + runes[`${type}Damage`]) *
    (1 + technologyValue(DAMAGE_TECHNOLOGIES[type], research.research4[DAMAGE_TECHNOLOGIES[type]] ?? 0) / 100) *
    (1 + medal[`${type}Damage`] / 100);
  const factors = { 1: factorOf('cannon'), 2: factorOf('magic') };
  return ({ id, lv, star }) => {
    const { Damage, Grow } = Main.getAttrById(id)!;
    // The first number in `Grow` is the factor for each star after the first: with 1.5, three
    // stars give 1.5 ** 2 = 2.25.
    const starFactor = Grow && star ? Number(Grow.split(',')[0]) ** (star - 1) : 1;
    const levelBonus = 1 + Main.getPaoLvDamage(lv) / 100;
    const base = Number(Damage) * starFactor * levelBonus * factors[kindOf(id).type];
    // Levels count from 0, so a cannon shown as level 1 is multiplied by 1.07 ** 0 = 1 here.
    return NumMath.numToString(NumMath.multi(NumMath.pow(DAMAGE_PER_LEVEL, lv), base));
  };
}

/** Returns the cards of a tab: light, shadow or star cannons, technologies, or runes. */
export function upgradeCards(build: Build, tab: number): UpgradeLook[] {
  const { research1, research2, research3, research4 } = build.research;
  if (tab === 3) {
    // The index is the technology's id in `research4` and in the picture name, so leaving out an
    // entry must not shift the others.
    return researchType.flatMap(({ name, descUnit, unit }, id) => {
      // In the pay edition automatic merging is free and needs no technology.
      if (id === 0 && Global.payGame) return [];
      const lv = research4[id] ?? 0;
      const effect = `当前${descUnit}${technologyValue(id, lv)}${unit}`;
      return [{ prize: { picture: `technology/${id}`, grade: 1 }, name, level: `等级${lv}`, effect }];
    });
  }
  if (tab === 4) {
    return build.stone.map(({ id, lv }) => {
      const { name, desc, numType } = stoneType[id];
      const effect = `${runeValue({ ...stoneType[id], lv })}${numType}`;
      // Rune levels count from 0 and are shown plus 1, unlike technology levels.
      return { prize: { picture: `rune/${id}`, grade: 1 }, name, level: `等级${lv + 1}`, description: desc, effect };
    });
  }
  // Only the cannon tabs get this far; tabs 0 to 2 index the three lists below.
  const damage = damageIn(build);
  return [research1, research2, research3][tab].map((cannon) => ({
    prize: { piece: kindLook(cannon.id, cannon.star) },
    name: Main.getAttrById(cannon.id)!.name,
    level: `等级${cannon.lv + 1}`,
    effect: damage(cannon),
  }));
}

export function bonusTexts({ qBuff, pfNum, aBuff, medal }: Build) {
  // The achievement for videos doesn't exist in the pay edition, which has one for diamonds instead.
  const editionBuff = Global.payGame ? aBuff.diamond : aBuff.ad;
  // Achievement bonuses are factors, so 1.15 is passed on as 0.15; medals are percentages already.
  return {
    qBuffLb: percent(qBuff),
    skinLb: String(pfNum),
    signLb: percent(aBuff.sign - 1),
    onLineLb: percent(aBuff.onLine - 1),
    addLb: percent(aBuff.add - 1),
    adLb: percent(editionBuff - 1, 2, floorWithTolerance),
    cannonLb: `${Math.round(medal.cannonDamage)}%`,
    magicLb: `${Math.round(medal.magicDamage)}%`,
  };
}

export function matchRank(stars: number) {
  const { name, tier, stars: lit } = rankOf(stars);
  return { badge: `match/tier/${tier}`, text: `${name}◆${lit}星` };
}

function petSkillText({ name, text, high, normal }: NonNullable<PetKind['skill']>, isHigh: boolean): string {
  const title = `【${isHigh ? '高级' : ''}${name}】`;
  const colour = petColours[isHigh ? 'high' : 'normal'];
  // Only the first `AA` in the text is replaced.
  return `<color=${colour}>${title}</c>\n${text.replace('AA', isHigh ? high : normal)}`;
}

export function petTexts({ id, lv, highSkill }: NonNullable<Build['pet']>) {
  const { damagePer, damagePerDis, critical, critRate, interval } = petAttr;
  const { name, skill } = petKinds[id];
  // Level 1 has just `damagePer`; level 3 adds `damagePerDis` twice.
  const damage = percent(damagePer + (lv - 1) * damagePerDis, 0, floorWithTolerance);
  return {
    petName: name,
    petLv: `${lv}级`,
    petAttr: `伤害率 ${damage}　暴击率 ${percent(critRate)}\n暴击伤害 ${percent(critical)}　攻击间隔 ${interval}s\n攻击范围 全屏`,
    petSkill: skill ? petSkillText(skill, highSkill) : '暂无技能',
  };
}
