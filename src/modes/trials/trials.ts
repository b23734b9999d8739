import type { Traits, TrialStage } from '../../battle/core/model.ts';
import type { Gain } from '../../core/gains.ts';
import { percent } from '../../core/percent.ts';
import { pvpXZ2 } from '../../core/values.ts';
import { diamonds, gold, item } from '../../data/gains.ts';
import { ITEM } from '../../data/itemIds.ts';
import type { Paragraphs } from '../../ui/textPopup.ts';

/** The trials by their names in the battle: `slt` is the trial tower, `mowang` the demon king. */
export type TrialName = 'slt' | 'mowang';

/**
 * `key` is the item that pays for a try, `noKeyText` the message if it is missing, and `lineUp` the field of `boxData`
 * that stores the formation.
 */
export const TRIALS = {
  slt: { title: '试练塔', storey: '层', key: ITEM.key, noKeyText: '钥匙不足', enter: '闯关', lineUp: 'sltBoxs' },
  mowang: {
    title: '魔王挑战',
    storey: '关',
    key: ITEM.invitation,
    noKeyText: '邀请函不足',
    enter: '挑战',
    lineUp: 'mwBoxs',
  },
} as const;

type Trait = keyof Traits;

const TRAITS: Readonly<Record<Trait, readonly [name: string, meaning: string]>> = {
  lightResistance: ['光属性免疫', '光明炮台造成的伤害降低。'],
  shadowResistance: ['暗属性免疫', '暗影炮台造成的伤害降低。'],
  dodge: ['躲避率', '有几率完全躲开一次攻击。'],
  regeneration: ['恢复', '每10秒恢复一部分生命。'],
  critResistance: ['防爆', '受到的暴击有几率变成普通攻击。'],
  toughness: ['韧性', '晕眩、冰冻和麻痹的时间缩短，减速效果减弱。'],
};

const DODGE: Traits = { dodge: 0.05 };
const REGENERATION: Traits = { regeneration: 0.05 };
const BOTH_RESISTANCES: Traits = { shadowResistance: 0.05, lightResistance: 0.05 };
const LIGHT_RESISTANCE: Traits = { lightResistance: 0.1 };
const SHADOW_RESISTANCE: Traits = { shadowResistance: 0.1 };
const CRIT_RESISTANCE: Traits = { critResistance: 0.1 };
const TOUGHNESS: Traits = { toughness: 0.1 };

/** Pictures and traits of the bosses. After the last one, the list starts again. */
const BOSSES: readonly (readonly [look: string, traits: Traits])[] = [
  ['40', BOTH_RESISTANCES],
  ['00', LIGHT_RESISTANCE],
  ['21', SHADOW_RESISTANCE],
  ['51', DODGE],
  ['boss0', REGENERATION],
  ['41', { ...BOTH_RESISTANCES, ...CRIT_RESISTANCE }],
  ['10', { ...LIGHT_RESISTANCE, ...CRIT_RESISTANCE }],
  ['30', { ...SHADOW_RESISTANCE, ...CRIT_RESISTANCE }],
  ['60', { ...DODGE, ...CRIT_RESISTANCE }],
  ['boss1', { ...REGENERATION, ...CRIT_RESISTANCE }],
  ['50', { ...BOTH_RESISTANCES, ...TOUGHNESS }],
  ['20', { ...LIGHT_RESISTANCE, ...TOUGHNESS }],
  ['31', { ...SHADOW_RESISTANCE, ...TOUGHNESS }],
  ['61', { ...DODGE, ...TOUGHNESS }],
  ['boss2', { ...REGENERATION, ...TOUGHNESS }],
];

/** Time limit of a fight, in seconds. */
export const TIME_LIMIT = 60;

/** Returns the factor for the monsters' traits. It grows every 100 storeys of the tower, or every 15 demon kings. */
function traitFactor(trial: TrialName, stage: number): number {
  const step = trial === 'slt' ? 100 : 15;
  return stage <= step ? 1 : 1 + Math.floor(stage / step);
}

/** Maximum value of a trait. */
const maxValueOf = (trait: Trait): number => (trait === 'regeneration' || trait === 'dodge' ? 0.45 : 0.9);

/** Returns the monsters of a stage: number, difficulty and traits. */
export function trialStage(trial: TrialName, stage: number): TrialStage {
  const [look, traits] = BOSSES[(stage - 1) % BOSSES.length];
  const factor = traitFactor(trial, stage);
  const stageTraits = Object.entries(traits).map(([name, share]) => [
    name,
    Math.min(maxValueOf(name as Trait), pvpXZ2(share * factor)),
  ]);
  const isTower = trial === 'slt';
  return {
    ...Object.fromEntries(stageTraits),
    look,
    timeLimit: TIME_LIMIT,
    difficulty: isTower ? 400 + 100 * Math.min(10, stage) + 50 * Math.max(0, stage - 10) : 1000 + 500 * stage,
    monsterNum: isTower ? 3 + Math.floor(stage / 100) : 1,
  };
}

const traitsOf = (stage: TrialStage): (readonly [text: string, meaning: string])[] =>
  Object.entries(stage).flatMap(([key, share]) => {
    const trait = TRAITS[key as Trait] as (typeof TRAITS)[Trait] | undefined;
    return trait ? [[`${trait[0]}+${percent(Number(share))}`, trait[1]] as const] : [];
  });

export const traitLine = (stage: TrialStage): string =>
  `BOSS特性：${traitsOf(stage)
    .map(([text]) => text)
    .join('，')}`;

export const traitHelp = (stage: TrialStage): Paragraphs => traitsOf(stage);

export const helpOf = (trial: TrialName): Paragraphs => [
  [
    '【玩法】',
    `在固定的时间内击败所有怪物就可以通关并获得奖励。${trial === 'mowang' ? '魔王失去的生命会保留到下次挑战；每次失败后，最终伤害提高10%。' : ''}`,
  ],
  [
    '【BOSS特性】',
    Object.values(TRAITS)
      .map(([name, meaning]) => `${name}：${meaning}`)
      .join('\n'),
  ],
  ['【其他】', trial === 'slt' ? '塔楼和宠物不会参与到试练塔的挑战。' : '塔楼不会参与到魔王挑战。'],
];

/** Returns the last reward of a demon king. Every fifth and every tenth stage has a special one. */
function lastDemonPrize(stage: number): Gain {
  if (stage % 10 === 0) return item(ITEM.scroll);
  return stage % 5 === 0 ? item(ITEM.hammer, 10) : gold(100);
}

/** Returns the rewards of a stage. */
export function prizesOf(trial: TrialName, stage: number): Gain[] {
  if (trial === 'slt') {
    return [
      diamonds(Math.min(500, 100 + Math.floor(stage / 3))),
      item(ITEM.gemShard, Math.min(100, 5 + Math.floor(stage / 10))),
      item(ITEM.scrollPiece, Math.min(50, 5 + Math.floor(stage / 20))),
      ...(stage % 10 === 0 ? [item(ITEM.heart)] : []),
    ];
  }
  return [item(ITEM.heart), item(ITEM.randomBook), lastDemonPrize(stage)];
}
