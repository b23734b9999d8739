/** Skills and technologies for matches. Both devices and the server calculate matches with these tables. */

/** Ids of the skills in the tables below, in saves and in messages. */
export const SKILL = {
  harass: 1,
  clouds: 2,
  misfire: 3,
  shackles: 4,
  plot: 5,
  recruit: 6,
  incite: 7,
  spines: 8,
  throttle: 9,
  cleanse: 10,
  trample: 11,
  inspire: 12,
  heal: 13,
  guard: 14,
  shareWealth: 15,
  windfall: 16,
  snap: 17,
  gatherSpirit: 18,
  work: 19,
  rally: 20,
  pressPrices: 21,
  dragonMight: 22,
  dreamBack: 23,
  trap: 24,
  alliance: 25,
  silence: 26,
  tamper: 27,
  poisonLore: 28,
} as const;

/**
 * One row of `matchSkills`, whose key is the id from `SKILL`. `name`, `desc` and `fragments` also
 * exist in `MatchTech`, so code that gets either kind from `fragmentOf` can read these three
 * without telling them apart. `cd` and `range` exist only here.
 */
export interface MatchSkill {
  name: string;
  /** The field that the skill affects. */
  target: 'own' | 'other';
  /** Cooldown in seconds. */
  cd: number;
  /** Number of fragments that unlock the skill. Without one, everybody has it. */
  fragments?: number;
  /** Diameter of the affected circle for skills that are dragged onto a field. A cell is 124 wide. */
  range?: number;
  /** "x" is replaced by the cooldown. */
  desc: string;
}

/**
 * Rows are found by number alone, and the type accepts a missing id without complaint, so
 * `skillText` throws for an id that has no row. Ids must stay below 1000, because `fragmentOf`
 * takes the remainder: 8013 gives row 13. Only the cooldown is filled into a text. Durations,
 * amounts and diameters are written out, so a changed `range` needs a changed text as well: 496 /
 * 124 = 4 cells for skill 3, and 372 / 124 = 3 cells for skill 4. `skillText` replaces just the
 * first "x", so a text can't use it twice.
 */
export const matchSkills: Readonly<Record<number, MatchSkill>> = {
  1: { name: '骚扰', target: 'other', cd: 5, fragments: 30, desc: '给对方增加1个怪物，非库存，冷却时间x秒' },
  2: { name: '瞒天', target: 'other', cd: 40, desc: '遮蔽对方战场5秒，打乱其节奏，冷却时间x秒' },
  3: {
    name: '哑火',
    target: 'other',
    cd: 30,
    range: 496,
    desc: '需拖动施放，范围内所有炮台哑火1秒，冷却时间x秒，范围直径4格',
  },
  4: {
    name: '枷锁',
    target: 'own',
    cd: 30,
    range: 372,
    desc: '需拖动施放，使范围内所有怪物眩晕2秒，冷却时间x秒，范围直径3格',
  },
  5: { name: '陷害', target: 'other', cd: 40, fragments: 25, desc: '给对方增加1个BOSS，非库存，冷却时间x秒' },
  6: {
    name: '招募',
    target: 'other',
    cd: 50,
    fragments: 50,
    desc: '对方增加20%当前怪物量到库存，我方减少10只库存，冷却时间x秒',
  },
  7: { name: '煽动', target: 'other', cd: 40, fragments: 50, desc: '对方怪物全体暴走，增加移动速度4秒，冷却时间x秒' },
  8: { name: '猬甲', target: 'other', cd: 30, fragments: 25, desc: '对方怪物受到的伤害减半，维持3秒，冷却时间x秒' },
  9: { name: '节流', target: 'own', cd: 30, fragments: 50, desc: '己方的库存暂停出怪，持续3秒，冷却时间x秒' },
  10: { name: '净化', target: 'own', cd: 25, fragments: 50, desc: '净化对方攻击性主动技能，冷却时间x秒' },
  11: {
    name: '践踏',
    target: 'own',
    cd: 60,
    fragments: 75,
    range: 248,
    desc: '需拖动施放，消灭范围内的怪物，但是不会分裂到对方库存，冷却时间x秒，范围直径2格',
  },
  12: { name: '鼓舞', target: 'own', cd: 30, fragments: 50, desc: '我方所有炮台伤害翻倍，持续3秒，冷却时间x秒' },
  13: { name: '治疗', target: 'own', cd: 60, fragments: 25, desc: '恢复100%血量并无敌2秒，冷却时间x秒' },
  14: {
    name: '守城',
    target: 'own',
    cd: 30,
    fragments: 50,
    desc: '进入无敌状态，怪物到达终点的攻击将转化为2倍银币，持续3秒，冷却时间x秒',
  },
  15: { name: '均富', target: 'other', cd: 120, fragments: 50, desc: '平均分配双方当前银币，冷却时间x秒' },
  16: { name: '暴富', target: 'own', cd: 300, fragments: 100, desc: '当前银币翻倍，冷却时间x秒' },
  17: {
    name: '响指',
    target: 'own',
    cd: 150,
    fragments: 100,
    desc: '响指间消灭自己一半怪物，但是不会分裂到对方库存，冷却时间x秒',
  },
  18: {
    name: '聚灵',
    target: 'own',
    cd: 20,
    fragments: 75,
    range: 124,
    desc: '需拖动施放，吸收范围内怪物灵力，炮台增加怪物数量对应伤害，冷却时间x秒，范围直径1格',
  },
  19: { name: '打工', target: 'own', cd: 10, fragments: 50, desc: '增加银币15个，冷却时间x秒' },
  20: { name: '集结', target: 'other', cd: 30, fragments: 25, desc: '给对方增加5个怪物库存，冷却时间x秒' },
  21: { name: '压价', target: 'other', cd: 30, fragments: 25, desc: '对方在10秒内银币获得减少20%，冷却时间x秒' },
  22: { name: '龙威', target: 'own', cd: 60, fragments: 75, desc: '使我方场上所有怪物减少50%当前血量，冷却时间x秒' },
  23: { name: '梦回', target: 'own', cd: 50, fragments: 50, desc: '使我方场上所有怪物回到5秒前的位置，冷却时间x秒' },
  24: {
    name: '陷阱',
    target: 'own',
    cd: 20,
    fragments: 25,
    range: 124,
    desc: '在我方怪物行进路途上放置一个陷阱，触发1.5秒后会消灭附近的怪物，冷却时间x秒',
  },
  25: {
    name: '合纵',
    target: 'own',
    cd: 40,
    fragments: 100,
    desc: '关联两个科技，使它们能够同步升级一次（消耗银币按最低的计算），冷却时间x秒',
  },
  26: { name: '沉默', target: 'other', cd: 30, fragments: 50, desc: '对方在5秒内无法使用任何技能，冷却时间x秒' },
  27: {
    name: '篡改',
    target: 'other',
    cd: 30,
    fragments: 50,
    range: 124,
    desc: '将对方的一个炮台更改为其他随机种类，冷却时间x秒',
  },
  28: {
    name: '毒经',
    target: 'own',
    cd: 60,
    fragments: 100,
    desc: '使全体怪物中毒，每秒造成当前血量20%的伤害，并提高其他毒伤20%，持续5秒。',
  },
};

/** Ids of the technologies. */
export const TECH = {
  toughen: 1,
  whip: 2,
  stagnation: 3,
  gunpowder: 4,
  haste: 5,
  split: 6,
  reason: 7,
  greed: 8,
  heavyBlow: 9,
  deadly: 10,
  fury: 11,
  mutation: 12,
  blast: 13,
  sunChase: 14,
  smog: 15,
  dullness: 16,
  musket: 17,
  hunt: 18,
  venom: 19,
  slowness: 20,
  amends: 21,
  wildDance: 22,
  softening: 23,
  focus: 24,
} as const;

/**
 * One row of `matchTechs`. Unlike a skill it has levels that are bought one after another, so
 * price and bonus are given for each level rather than as totals.
 */
export interface MatchTech {
  name: string;
  /** Price of the first level in silver, and the increase with each further level. */
  cost: number;
  /**
   * Level n costs `cost` + (n - 1) * `step`. With 30 and 30 the first three levels cost 30, 60 and
   * 90, which is 180 together.
   */
  step: number;
  /**
   * Has the same meaning as in `MatchSkill`: technologies 2, 3 and 4 leave it out and need no
   * fragments.
   */
  fragments?: number;
  /** Bonus of each level. The first value replaces "x" in the text, the second one "y". */
  per: readonly number[];
  /** The bonuses of the levels are multiplied instead of added. */
  multiplies?: true;
  /**
   * Holds the placeholders for `techText`, which replaces the first "x" and the first "y" only. A
   * "y" needs a second value in `per`, otherwise the player would read "undefined". The unit
   * belongs in this text, directly after the placeholder, since `per` holds bare numbers.
   */
  desc: string;
}

/**
 * Keys are the ids from `TECH`, and `fragmentOf` reaches them from 9001 on, so 9020 gives row 20.
 * The values in `per` are in the unit that the text names: 10 in row 1 means 10 %, while 0.08 in
 * row 5 means seconds and 0.1 in row 14 means cells. Rows 1, 3 and 7 multiply their levels. Two
 * levels of row 1 therefore make 1.1 * 1.1 = 1.21, or 21 % more instead of 20 %, and two levels of
 * row 7 leave 0.95 * 0.95 = 0.9025 of a cooldown.
 */
export const matchTechs: Readonly<Record<number, MatchTech>> = {
  1: { name: '强化', cost: 30, step: 30, fragments: 30, per: [10], multiplies: true, desc: '增加对方怪物血量x%' },
  2: { name: '鞭策', cost: 20, step: 20, per: [0.06], desc: '增加对方怪物移动速度x' },
  3: { name: '凝滞', cost: 20, step: 20, per: [4], multiplies: true, desc: '增加对方技能冷却时长x%' },
  4: { name: '火药', cost: 20, step: 20, per: [5], desc: '提高己方所有炮台5/6/7/8/9/10/11/12/13/14点伤害' },
  5: { name: '急速', cost: 20, step: 20, fragments: 25, per: [0.08], desc: '降低己方炮台攻击间隔x秒' },
  6: { name: '分裂', cost: 20, step: 20, fragments: 100, per: [5], desc: '击败怪物有x%概率给对方多分裂1个怪物' },
  7: {
    name: '理智',
    cost: 20,
    step: 20,
    fragments: 25,
    per: [5],
    multiplies: true,
    desc: '减少己方所有技能的冷却时间x%',
  },
  8: { name: '贪财', cost: 25, step: 25, fragments: 25, per: [10], desc: '获得额外银币x%' },
  9: { name: '重击', cost: 20, step: 20, fragments: 75, per: [2], desc: '攻击有x%概率晕眩1秒（限单体炮）' },
  10: { name: '致命', cost: 20, step: 20, fragments: 100, per: [1], desc: '每次攻击有x%概率秒杀（限单体炮）' },
  11: { name: '狂怒', cost: 20, step: 20, fragments: 25, per: [5], desc: '提升炮台暴击率x%' },
  12: { name: '异变', cost: 20, step: 20, fragments: 100, per: [3], desc: '击杀怪物后有x%概率给对方出现boss' },
  13: { name: '炸裂', cost: 20, step: 20, fragments: 100, per: [6], desc: '每次攻击有x%概率造成1格伤害（限单体炮）' },
  14: { name: '逐日', cost: 20, step: 20, fragments: 50, per: [0.1], desc: '增加己方炮台攻击范围x格' },
  15: { name: '雾霾', cost: 20, step: 20, fragments: 50, per: [0.06], desc: '降低对方炮台攻击范围x格' },
  16: { name: '迟钝', cost: 20, step: 20, fragments: 50, per: [0.05], desc: '增加对方炮台攻击间隔x秒' },
  17: { name: '火枪', cost: 20, step: 20, fragments: 100, per: [5], desc: '增加x%单体炮对小怪的伤害' },
  18: { name: '猎杀', cost: 20, step: 20, fragments: 100, per: [10], desc: '增加x%群体炮对BOSS的伤害' },
  19: { name: '毒伤', cost: 20, step: 20, fragments: 50, per: [10], desc: '怪物受到炮台的毒素伤害增加x%' },
  20: {
    name: '减速',
    cost: 30,
    step: 30,
    fragments: 50,
    per: [3, 5],
    desc: '降低我方场上怪物的移动速度，小怪降低x%，BOSS降低y%',
  },
  21: { name: '补偿', cost: 20, step: 20, fragments: 50, per: [4], desc: '击败boss时获得的银币+x' },
  22: { name: '愤舞', cost: 20, step: 20, fragments: 50, per: [10], desc: '提升群体炮的暴击伤害x%' },
  23: {
    name: '坠铭',
    cost: 20,
    step: 20,
    fragments: 50,
    per: [7],
    desc: '降低对方炮台的范围性伤害x%，对群体炮的效果减半（对第一瞄准目标的攻击不受影响）',
  },
  24: { name: '专注', cost: 20, step: 20, fragments: 100, per: [1], desc: '提升专属炮台刷出概率x%' },
};

/** Returns the skill or technology of a fragment. Skills have ids from 8001 on, technologies from 9001 on. */
export const fragmentOf = (id: number): MatchSkill | MatchTech | undefined =>
  (id > 9000 ? matchTechs : matchSkills)[id % 1000];

/** Describes a skill. `seconds` is its cooldown. */
export const skillText = (id: number, seconds = matchSkills[id].cd): string =>
  matchSkills[id].desc.replace('x', String(seconds));

/**
 * Builds the text from the bonus of a single level and adds how levels stack. It takes no current
 * level, so the result is the same however far the technology has been upgraded. For id 20 the
 * values 3 and 5 give "小怪降低3%，BOSS降低5%", followed by the ending for added levels.
 */
export function techText(id: number): string {
  // An id without a row makes this destructuring throw, so callers have to pass an id from `TECH`.
  const { desc, per, multiplies } = matchTechs[id];
  // Most rows have one value, so `per[1]` is undefined and becomes the word "undefined". It
  // doesn't show up, because `replace` changes nothing in a text without a "y". In the same way a
  // text without an "x", such as that of row 4, stays as it is.
  const text = desc.replace('x', String(per[0])).replace('y', String(per[1]));
  // A row without `multiplies` gets the ending for adding, so the flag is set only where levels
  // multiply. Row 1 ends in "每级叠乘", row 2 in "每级叠加".
  return `${text}，每级叠${multiplies ? '乘' : '加'}`;
}
