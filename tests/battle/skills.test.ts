import { expect, test } from 'vitest';
import { resetForWave } from '../../src/battle/core/cellPieces.ts';
import type { Cannon } from '../../src/battle/core/gun.ts';
import type { BattleEnv } from '../../src/battle/core/model.ts';
import { NumMath } from '../../src/core/numMath.ts';
import { big, trial } from './fixture.ts';
import { openRange, type Place } from './shootingRange.ts';

interface Case {
  name: string;
  id: number;
  stars?: number;
  env?: Partial<BattleEnv>;
  /** With 0, all random events happen. */
  luck?: 0;
  at: Place[];
  shots?: number;
  /** Steps to run, for cannons that do damage without firing. */
  steps?: number;
  /** Expected hits on each monster, as multiples of the cannon's damage. */
  hits: number[][];
  effects?: string[][];
}

const NEAR: Place[] = [
  [0, 1],
  [0.6, 1],
  [1.5, 1],
];
const LINE: Place[] = [
  [0, 2],
  [0, 2.4],
  [0, 2.8],
];

const cases: Case[] = [
  { name: 'two double shots after a pause', id: 113, stars: 1, at: [[0, 1]], shots: 6, hits: [[1, 1, 1, 2, 2, 1]] },
  { name: 'poison', id: 108, at: NEAR, shots: 1, hits: [[1], [], []], effects: [['poison 599 0.25'], [], []] },
  {
    name: 'poison that spreads',
    id: 114,
    stars: 6,
    luck: 0,
    at: NEAR,
    shots: 1,
    hits: [[1], [], []],
    effects: [['poison 599 0.5'], ['poison 599 0.5'], []],
  },
  {
    name: 'fire around the cannon',
    id: 109,
    luck: 0,
    at: [
      [0, 1],
      [1, -1],
      [0, 2],
    ],
    shots: 1,
    hits: [[1], [1], []],
    effects: [['fire 40'], ['fire 40'], []],
  },
  {
    name: 'fire does more damage to healthy monsters',
    id: 115,
    stars: 7,
    luck: 0,
    at: NEAR,
    shots: 1,
    hits: [[3], [3], [3]],
  },
  {
    name: 'each tenth hit stuns',
    id: 110,
    at: [[0, 1]],
    shots: 11,
    hits: [[1, 1, 1, 1, 1, 1, 1, 1, 1, 3.5, 1]],
    effects: [['stun 120']],
  },
  { name: 'more damage to stunned monsters', id: 116, stars: 8, at: [[0, 1]], shots: 5, hits: [[1, 1, 1, 3.5, 10]] },
  { name: 'grows on one target', id: 111, at: [[0, 1]], shots: 4, hits: [[1, 1.2, 1.44, 1.73]] },
  {
    name: 'slows all monsters around the target',
    id: 112,
    at: NEAR,
    shots: 1,
    hits: [[1], [], []],
    effects: [['slow 240 0.2'], ['slow 240 0.2'], []],
  },
  { name: 'slows more', id: 118, stars: 7, at: [[0, 1]], shots: 1, hits: [[1]], effects: [['slow 240 0.55']] },
  {
    name: 'slows only the target',
    id: 208,
    at: NEAR,
    shots: 1,
    hits: [[1], [], []],
    effects: [['slow 180 0.3'], [], []],
  },
  {
    name: 'lightning strikes up to four monsters',
    id: 209,
    at: [...NEAR, ...LINE],
    shots: 1,
    hits: [[0.5], [0.5], [0.5], [0.5], [], []],
  },
  {
    name: 'lightning strikes fewer monsters if there are no more',
    id: 209,
    env: { tzSkill: 5 },
    at: [
      [0, 1],
      [0, 2],
    ],
    shots: 1,
    hits: [[0.5], [0.5]],
  },
  {
    name: 'paralyses all monsters around the target',
    id: 210,
    luck: 0,
    at: NEAR,
    shots: 1,
    hits: [[1], [1], []],
    effects: [['paralysis 120'], ['paralysis 120'], []],
  },
  {
    name: 'paralyses for longer',
    id: 216,
    stars: 6,
    luck: 0,
    at: [[0, 1]],
    shots: 1,
    hits: [[1]],
    effects: [['paralysis 180']],
  },
  {
    name: 'poison that stacks',
    id: 211,
    at: [[0, 1]],
    shots: 2,
    hits: [[1, 0.3, 1, 0.3]],
    effects: [['greatPoison 239 0.3', 'greatPoison 239 0.3']],
  },
  {
    name: 'bounces four times',
    id: 212,
    at: NEAR.slice(0, 2),
    shots: 1,
    hits: [
      [1, 0.25, 0.0625],
      [0.5, 0.125],
    ],
  },
  {
    name: 'bounces without losing damage',
    id: 218,
    stars: 6,
    at: NEAR.slice(0, 2),
    shots: 1,
    hits: [
      [1, 1, 1, 1],
      [1, 1, 1],
    ],
  },
  {
    name: 'nowhere to bounce',
    id: 212,
    at: [
      [0, 1],
      [0, -1.5],
    ],
    shots: 1,
    hits: [[1], []],
  },
  { name: 'damages all monsters around the target', id: 207, at: NEAR, shots: 1, hits: [[1], [1], []] },
  {
    name: 'does more damage if more monsters are around the target',
    id: 213,
    stars: 7,
    at: NEAR,
    shots: 1,
    hits: [[4], [4], []],
  },
  { name: 'grows with each shot', id: 131, stars: 5, at: [[0, 1]], shots: 3, hits: [[1, 1.25, 1.56]] },
  { name: 'grows faster', id: 131, stars: 9, at: [[0, 1]], shots: 3, hits: [[1, 2, 4]] },
  {
    name: 'pierces monsters and gains damage with each',
    id: 132,
    stars: 5,
    at: LINE,
    shots: 1,
    hits: [[1], [1.5], [2]],
  },
  {
    name: 'pierces monsters and stuns each of them once',
    id: 133,
    stars: 5,
    at: LINE,
    shots: 2,
    hits: [
      [1, 1],
      [1, 1],
      [1, 1],
    ],
    effects: [['stun 120'], ['stun 120'], ['stun 120']],
  },
  { name: 'poisons every monster on the field', id: 135, stars: 5, at: [[0, 5]], steps: 120, hits: [[5, 5]] },
  {
    name: 'a laser hits all monsters on its way',
    id: 136,
    stars: 5,
    at: [...LINE, [1, 0]],
    steps: 13,
    hits: [[3], [3], [3], []],
  },
  {
    name: 'a laser that gains damage with each monster',
    id: 136,
    stars: 6,
    at: LINE,
    steps: 13,
    hits: [[3], [3.9], [6.24]],
  },
  {
    name: 'paralyses monsters close to the cannon and slows the others',
    id: 232,
    stars: 5,
    at: [
      [0, 1.5],
      [0, 2.5],
    ],
    shots: 1,
    hits: [[1], [1]],
    effects: [['paralysis 300'], ['slow 240 0.5']],
  },
  {
    name: 'marks all monsters around the target',
    id: 233,
    stars: 5,
    at: [
      [0, 1],
      [1.5, 2],
      [0, 4],
    ],
    shots: 1,
    hits: [[100], [], []],
    effects: [['targetMark 120'], ['targetMark 120'], []],
  },
  {
    name: 'lightning strikes the whole field',
    id: 235,
    stars: 5,
    luck: 0,
    at: [
      [0, 4],
      [0, -4],
    ],
    steps: 130,
    hits: [[1], [1]],
    effects: [['paralysis 120'], ['paralysis 120']],
  },
  {
    name: 'burns all monsters in range',
    id: 236,
    stars: 6,
    at: [
      [0, 1],
      [0, 2],
      [0, 4],
    ],
    steps: 13,
    hits: [[1], [1], []],
    effects: [['burn 119 4'], ['burn 119 4'], []],
  },
];

test.each(cases)('$id $name', ({ luck, shots, steps = 0, hits, effects, ...options }) => {
  const range = openRange(options);
  range.luck = luck ?? range.luck;
  if (shots) range.shoot(shots);
  range.steps(steps);
  expect(range.monsters.map(range.hits)).toEqual(hits);
  if (effects) expect(range.monsters.map(range.effects)).toEqual(effects);
});

test('a new target resets the damage that cannon 117 has gained, or halves it', () => {
  const range = openRange({ id: 117, stars: 6, at: [[0, 1]] });
  range.shoot(4);
  range.add(0, -1);
  const [first, second] = range.monsters;
  range.battle.wave.focusMonster = second;
  range.shoot(1);
  range.battle.wave.focusMonster = first;
  range.shoot(3);
  range.luck = 0;
  range.battle.wave.focusMonster = second;
  range.shoot(1);
  expect(range.hits(first!)).toEqual([1, 1.4, 1.96, 2.74, 1, 1.4, 1.96]);
  expect(range.hits(second!)).toEqual([1, 1.4]);
});

test('damage keeps growing beyond the range of plain numbers', () => {
  const range = openRange({ id: 131, stars: 8 });
  (range.cannon as Cannon).gun.attackIndex = 4000;
  range.monsters[0]!.hp = big(1, 5000);
  range.shoot(1);
  const before = range.cannon.damage!;
  range.shoot(1);
  expect(before.unit).toBeGreaterThan(390);
  expect(NumMath.divideForPer(before, range.cannon.damage!)).toBeCloseTo(0.5, 3);
});

test('cannon 214 does more damage to slow monsters', () => {
  const range = openRange({ id: 214, stars: 7 });
  range.monsters[0]!.addBuff({ type: 'slow', slow: 0.5, time: 9999, id: 99 });
  range.shoot(2);
  expect(range.hits(range.monsters[0]!)).toEqual([1, 5]);
  expect(range.effects(range.monsters[0]!)).toContain('paralysis 60');
});

test('lightning of cannon 215 does more damage to monsters with few hit points', () => {
  const range = openRange({
    id: 215,
    stars: 6,
    at: [
      [0, 1],
      [0, 2],
    ],
  });
  range.monsters[0]!.hpPer = 0.09;
  range.shoot(1);
  expect(range.monsters.map(range.hits)).toEqual([[6.67], [0.667]]);
});

test('the second shot of a burst can kill at once, but never a boss', () => {
  const range = openRange({
    id: 113,
    stars: 6,
    at: [
      [0, 1],
      [0, -1],
    ],
  });
  const [boss, other] = range.monsters;
  Object.assign(boss!, { isBoss: true });
  range.luck = 0;
  range.shoot(5);
  expect(boss!.die).toBe(false);
  range.battle.wave.focusMonster = other;
  range.shoot(5);
  expect(other!.die).toBe(true);
});

test('cannon 231 doubles its damage with each monster that dies under its effect, until the next wave', () => {
  const range = openRange({ id: 231, stars: 5 });
  range.shoot(1);
  const { baseDamage } = range.cannon;
  range.monsters[0]!.hit(baseDamage!, undefined, false, 0, undefined, true, true);
  expect(range.cannon.damage).toEqual(NumMath.multi(baseDamage!, 2));
  resetForWave(range.battle, range.cannon);
  expect(range.cannon.damage).toEqual(baseDamage);
});

test('cannon 232 freezes all slowed monsters, wherever they are', () => {
  const range = openRange({
    id: 232,
    stars: 7,
    at: [
      [0, 4],
      [1, 4],
    ],
  });
  range.steps(1190);
  range.monsters[0]!.addBuff({ type: 'slow', slow: 0.5, time: 100, id: 99 });
  range.steps(15);
  expect(range.monsters.map(range.effects)).toEqual([['slow 100 0.5', 'freeze 120'], []]);
});

test('the slowing set of the pet equipment strengthens slowing shots for each star of the slowing cannons', () => {
  const range = openRange({ id: 214, stars: 3, env: { tzSkill: 3 } });
  range.shoot(1);
  range.battle.fight = trial();
  range.shoot(1);
  expect(range.hits(range.monsters[0]!)).toEqual([16, 1]);
});
