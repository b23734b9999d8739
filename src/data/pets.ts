/*
 * Holds the kinds of pets with their skill texts, the base values that all kinds share, and the
 * bonuses of equipment sets. A skill has a normal and a high value, and `petColours` uses the same
 * two keys, so one key selects both the value for the text and its colour. Skill values and set
 * bonuses are wording for the player, whereas `petAttr` holds real numbers: the damage share at
 * level n is 0.5 + 0.05 * (n - 1), which reaches 1 at level 11. Sets are looked up by the ids in
 * `SET`, pets by their position.
 */
import { SET } from './itemIds.ts';

/** A kind of pet. Its id is the index in the list. */
export interface PetKind {
  /**
   * Name of the pet itself. The name inside `skill` is that of its ability, so kind 1 is "绝命毒师"
   * and its skill "剧毒".
   */
  name: string;
  /** The first kind has no skill. "AA" in the text is replaced by the value. */
  skill?: { name: string; normal: string; high: string; text: string };
}

/**
 * New kinds belong at the end, because inserting or sorting would give the later ones another id.
 * The values are strings that fit their own sentence: kind 2 brings its percent sign along, kind 5
 * leaves the unit to the text after the placeholder, and kind 3 has words instead of a number.
 * They can't all be parsed as numbers.
 */
export const petKinds: readonly PetKind[] = [
  { name: '小火鸟' },
  {
    name: '绝命毒师',
    skill: {
      name: '剧毒',
      normal: '20%',
      high: '40%',
      text: '攻击会让目标中毒，每秒造成宠物攻击<color=#6FEA74>AA</color>的伤害，持续20秒，最多叠加到10层',
    },
  },
  {
    name: '小钢牙',
    skill: {
      name: '绝杀',
      normal: '5%',
      high: '10%',
      text: '攻击时有<color=#6FEA74>AA</color>的概率造成秒杀，boss除外',
    },
  },
  {
    name: '海盗鸟',
    skill: {
      name: '狂暴',
      normal: '小幅',
      high: '大幅',
      text: '每攻击一次，就会<color=#6FEA74>AA</color>加快攻击速度，但是有一定的上限，过关后重置',
    },
  },
  {
    name: '黑瓦斯',
    skill: {
      name: '暗伤',
      normal: '20%',
      high: '40%',
      text: '给目标留下2秒暗伤，结束或倒下时，把这段时间受到的伤害分给周围的敌人，每个敌人承受<color=#6FEA74>AA</color>',
    },
  },
  {
    name: '狙击手',
    skill: { name: '鹰眼', normal: '0.5', high: '1', text: '战场上所有炮台的攻击范围增加<color=#6FEA74>AA</color>格' },
  },
  {
    name: '小人物',
    skill: {
      name: '波动',
      normal: '2.5',
      high: '5',
      text: '每次攻击的伤害，在0.5倍到<color=#6FEA74>AA</color>倍之间波动',
    },
  },
  {
    name: '小牛仔',
    skill: {
      name: '火药',
      normal: '50%',
      high: '100%',
      text: '战场上所有光明、神炮的伤害增加<color=#6FEA74>AA</color>',
    },
  },
  {
    name: '红女巫',
    skill: {
      name: '通灵',
      normal: '50%',
      high: '100%',
      text: '战场上所有暗影、魔炮的伤害增加<color=#6FEA74>AA</color>',
    },
  },
  {
    name: '贵公子',
    skill: { name: '绝世', normal: '35%', high: '70%', text: '宠物攻击额外增加<color=#6FEA74>AA</color>暴击率' },
  },
  {
    name: '猎鹰',
    skill: { name: '无双', normal: '40%', high: '80%', text: '攻击时有<color=#6FEA74>AA</color>的概率连续攻击两次' },
  },
  {
    name: '天使',
    skill: {
      name: '惊天',
      normal: '1',
      high: '2',
      text: '攻击会对目标周围直径<color=#6FEA74>AA</color>格范围内所有敌人造成伤害',
    },
  },
  {
    name: '机械兵',
    skill: { name: '残忍', normal: '2', high: '3', text: '对带有异常状态的敌人，造成<color=#6FEA74>AA</color>倍伤害' },
  },
];

/** Values of all pets. Damage is a share of the strongest cannon's, at level 1 and added with each further level. */
export const petAttr = { damagePer: 0.5, damagePerDis: 0.05, critical: 1.5, critRate: 0.05, interval: 4 };

/**
 * The keys have to stay the same as those of the two values in `PetKind.skill`.
 */
export const petColours = { normal: '#EFDABB', high: '#FFB300' };

/** Bonuses for wearing three pieces of the same set. */
export const gearSets: Readonly<Record<number, { name: string; desc: string }>> = {
  [SET.claw]: {
    name: '铁爪',
    desc: '宠物攻击会对随机怪物造成25%当前生命值的伤害，最高造成宠物攻击的100倍，可暴击（最高爆2倍）',
  },
  [SET.poison]: { name: '毒王', desc: '增加全体毒伤1000%+(100%*场上毒炮总星数)，并且可触发暴击' },
  [SET.slow]: { name: '凝滞', desc: '减速炮的减速效果增强50%，其造成的伤害增幅(500%*场上减速炮总星数)' },
  [SET.gold]: { name: '多金', desc: '击杀怪物获得8倍金币奖励' },
  [SET.spread]: {
    name: '群起',
    desc: '炮台闪电、弹射攻击数量翻倍，龙息范围翻倍，附带目标当前生命值1*星数%，最高附带当前伤害的10000*星数%',
  },
  [SET.burst]: {
    name: '爆裂',
    desc: '全体暴击伤害翻倍，并且暴击附带目标已损失生命值1*星数%的伤害，最高附带当前伤害的200*星数%',
  },
  [SET.miner]: { name: '矿工', desc: '过关可得8个钻石，33%概率翻倍，仅在突破新关卡时生效' },
  [SET.swoop]: {
    name: '俯冲',
    desc: '增加宠物伤害率1000%，每过10秒，宠物攻击速度提升至极限，持续6秒，触发期间部分技能暂时失效（狂暴，无双）',
  },
  [SET.light]: {
    name: '轻盈',
    desc: '降低宠物游历的消耗，并且加快宠物游历时的飞行速度50%（即消耗减半，时间减半，但是效果不打折）',
  },
};
