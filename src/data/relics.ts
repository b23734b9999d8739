/** A relic: an ancient beast that strengthens the pet. Players upgrade it with relic crystals. */
interface Relic {
  name: string;
  /** "AA" is replaced by the bonus of the current level. */
  desc: string;
  colour: string;
  /** Crystals for the first level. Every further level costs 40 % of this more than the one before. */
  price: number;
}

/** Sorted by the order in which they unlock. */
export const relics: readonly Relic[] = [
  {
    name: '苍蛇',
    desc: '宠物每隔AA秒会对全体敌人造成10倍伤害，每级降低0.5秒',
    colour: '#FFFFFF',
    price: 1,
  },
  {
    name: '玄武',
    desc: '宠物击中目标时有AA%概率附带目标当前血量25%的伤害，每级提升0.5%概率',
    colour: '#00C930',
    price: 1.5,
  },
  {
    name: '白虎',
    desc: '宠物击败敌人后，提升AA%基础伤害，关卡刷新后重置，每级提升100%伤害',
    colour: '#00A1FF',
    price: 2,
  },
  {
    name: '朱雀',
    desc: '宠物基础伤害率增幅AA倍，每级提升0.05倍',
    colour: '#D000FF',
    price: 3,
  },
  {
    name: '青龙',
    desc: '提升光明、神炮的攻击范围AA格，每级提升0.01格',
    colour: '#FFD133',
    price: 4,
  },
];
