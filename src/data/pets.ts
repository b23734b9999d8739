/** A kind of pet, by its place in the list. */
export interface PetKind {
  name: string;
  /** None for the first kind. AA in its text stands for its value. */
  skill?: { name: string; normal: string; high: string; text: string };
}

export const petKinds: readonly PetKind[] = [
  { name: '小火鸟' },
  {
    name: '绝命毒师',
    skill: {
      name: '剧毒',
      normal: '20%',
      high: '40%',
      text: '攻击会让目标中毒，每秒造成宠物攻击<color=#11C616>AA</color>的伤害，持续20秒，最多叠加到10层',
    },
  },
  {
    name: '小钢牙',
    skill: {
      name: '绝杀',
      normal: '5%',
      high: '10%',
      text: '攻击时有<color=#11C616>AA</color>的概率造成秒杀，boss除外',
    },
  },
  {
    name: '海盗鸟',
    skill: {
      name: '狂暴',
      normal: '小幅',
      high: '大幅',
      text: '每攻击一次，就会<color=#11C616>AA</color>加快攻击速度，但是有一定的上限，过关后重置',
    },
  },
  {
    name: '黑瓦斯',
    skill: {
      name: '暗伤',
      normal: '20%',
      high: '40%',
      text: '给目标留下2秒暗伤，结束或倒下时，把这段时间受到的伤害分给周围的敌人，每个敌人承受<color=#11C616>AA</color>',
    },
  },
  {
    name: '狙击手',
    skill: { name: '鹰眼', normal: '0.5', high: '1', text: '战场上所有炮台的攻击范围增加<color=#11C616>AA</color>格' },
  },
  {
    name: '小人物',
    skill: {
      name: '波动',
      normal: '2.5',
      high: '5',
      text: '每次攻击的伤害，在0.5倍到<color=#11C616>AA</color>倍之间波动',
    },
  },
  {
    name: '小牛仔',
    skill: {
      name: '火药',
      normal: '50%',
      high: '100%',
      text: '战场上所有光明、神炮的伤害增加<color=#11C616>AA</color>',
    },
  },
  {
    name: '红女巫',
    skill: {
      name: '通灵',
      normal: '50%',
      high: '100%',
      text: '战场上所有暗影、魔炮的伤害增加<color=#11C616>AA</color>',
    },
  },
  {
    name: '贵公子',
    skill: { name: '绝世', normal: '35%', high: '70%', text: '宠物攻击额外增加<color=#11C616>AA</color>暴击率' },
  },
  {
    name: '猎鹰',
    skill: { name: '无双', normal: '40%', high: '80%', text: '攻击时有<color=#11C616>AA</color>的概率连续攻击两次' },
  },
  {
    name: '天使',
    skill: {
      name: '惊天',
      normal: '1',
      high: '2',
      text: '攻击会对目标周围直径<color=#11C616>AA</color>格范围内所有敌人造成伤害',
    },
  },
  {
    name: '机械兵',
    skill: { name: '残忍', normal: '2', high: '3', text: '对带有异常状态的敌人，造成<color=#11C616>AA</color>倍伤害' },
  },
];

/** What every pet can do: its damage as a share of the strongest cannon's, at level 1 and more with each level. */
export const petAttr = { damagePer: 0.5, damagePerDis: 0.05, critical: 1.5, critRate: 0.05, interval: 4 };

export const petColours = { normal: '#EFDABB', high: '#FFB300' };
