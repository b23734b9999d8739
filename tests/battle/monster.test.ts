/*
 * Checks what happens to a single monster: how a hit is turned into lost hit points, how effects
 * run, merge and end, and what its death sets off. `come` adds a monster with 10000 hit points,
 * which makes shares easy to read from the results. Many tests call `monster.step` directly
 * instead of stepping the battle, so cannons and other monsters stand still and only the effects
 * of this monster count. Deaths and damage are read from the recorded events, whose order matters
 * in the tests of explosions.
 */
import { expect, test } from 'vitest';
import type { BattleEnv, Effect, Fight, HitKind, HitSource } from '../../src/battle/core/model.ts';
import type { RoadMonster } from '../../src/battle/core/monster.ts';
import { addMonster } from '../../src/battle/core/waves.ts';
import type { BigNum } from '../../src/core/records.ts';
import { MARK } from '../../src/data/marks.ts';
import { big, challenge, entry, type Play, piece, startPlay, trial } from './fixture.ts';

/**
 * The default hit points come first, so a test can replace them through `changes`.
 */
const come = ({ battle }: Play, changes: Parameters<typeof entry>[0] = {}) =>
  addMonster(battle, entry({ hp: big(10000), ...changes })) as RoadMonster;

interface HitCase {
  name: string;
  env?: Partial<BattleEnv>;
  fight?: Fight;
  /** Hit points that the monster has lost before the hit. */
  lost?: number;
  /**
   * Added before the hit, so they already count for it.
   */
  effects?: Effect[];
  damage?: number;
  crit?: boolean;
  kind?: HitKind;
  source?: HitSource;
  /**
   * Hit points lost through the hit alone, without those in `lost`.
   */
  expected: number;
}

/**
 * Its talent counts in percent of the remaining hit points: with 8000 left, 0.5 adds 40 to a hit
 * of 10, which gives 50.
 */
const god: HitSource = { isPao: true, type: 1, lv: 32, star: 5, talent: 0.5, skill: 14 };
const mark: Effect = { type: 'targetMark', time: 60 };
const stun: Effect = { type: 'stun', time: 60 };

// Some expected values, traced. Penetration lowers the resistance of the cannon's own type: 10 *
// (1 - (0.5 - 0.2)) = 7, and the 0.9 for the other type plays no part. Two losses add a tenth
// each, so 10 becomes 12. Set 6 adds 3% of the lost hit points: 1000 lost give 30, but 3000 lost
// would give 90 and only 35 are added to a hit of 5. The weak spot adds 2500 to 10.
test.each<HitCase>([
  { name: 'a plain hit', expected: 10 },
  { name: '100 times the damage with a target mark', effects: [mark], expected: 1000 },
  { name: 'no effect of the target mark in the Fun Challenge', effects: [mark], fight: challenge, expected: 10 },
  { name: 'double damage', env: { doubleDamage: true }, expected: 20 },
  { name: 'no double damage in trials', env: { doubleDamage: true }, fight: trial(), expected: 10 },
  { name: 'a talent adds a share of the remaining hit points', lost: 2000, source: god, expected: 50 },
  { name: 'cannon 132 on a stunned monster', source: { ...god, star: 7, talent: 0 }, effects: [stun], expected: 50 },
  {
    name: 'set 6 adds a share of the lost hit points, up to a limit',
    env: { tzSkill: 6 },
    lost: 3000,
    damage: 5,
    crit: true,
    source: { star: 2 },
    expected: 40,
  },
  { name: 'set 6 below the limit', env: { tzSkill: 6 }, lost: 1000, crit: true, source: { star: 2 }, expected: 40 },
  { name: 'set 6 only strengthens critical hits', env: { tzSkill: 6 }, lost: 3000, source: { star: 2 }, expected: 10 },
  {
    name: 'set 5 adds a share of the remaining hit points',
    env: { tzSkill: 5 },
    source: { isPao: true, type: 2, lv: 15, star: 2, skill: 8, damage: big(1) },
    expected: 210,
  },
  {
    name: 'set bonuses do not count in the trial tower',
    env: { tzSkill: 5 },
    fight: trial(),
    source: { isPao: true, type: 2, lv: 15, star: 2, skill: 8, damage: big(1) },
    expected: 10,
  },
  {
    name: 'penetration reduces the immunity of a trial',
    fight: trial({ lightResistance: 0.5, shadowResistance: 0.9 }),
    source: { type: 1, chuantou: 0.2 },
    expected: 7,
  },
  {
    name: 'each earlier loss adds damage against the demon king',
    fight: trial({}, { kind: 'mowang', losses: 2 }),
    expected: 12,
  },
  {
    name: 'a weak spot adds a quarter of the remaining hit points',
    kind: 99,
    source: { weakSpot: 1 },
    expected: 2510,
  },
])('hits: $name', ({ env, fight, lost = 0, effects = [], damage = 10, crit = false, kind = 0, source, expected }) => {
  const play = startPlay({ env, fight });
  const monster = come(play);
  // Set directly instead of through a hit, so the earlier loss triggers no bonus or event of its
  // own.
  monster.hp = big(10000 - lost);
  for (const effect of effects) monster.addBuff(effect);
  monster.hit(big(damage), undefined, crit, kind, source);
  expect(10000 - lost - monster.hp.value).toBeCloseTo(expected, 6);
});

test("dodged hits do no damage, and accurate cannons can't be dodged", () => {
  const play = startPlay({ fight: trial({ dodge: 1 }) });
  const monster = come(play);
  // A dodge rate of 1 makes the result certain, whatever the random numbers are.
  monster.hit(big(10), undefined, false, 0);
  expect([monster.hp.value, play.events('dodged')]).toEqual([10000, [[monster]]]);
  // An accuracy of 1 cancels the full dodge rate, so the 10 points of damage arrive.
  monster.hit(big(10), undefined, false, 0, { mingzhong: 1 });
  expect(monster.hp.value).toBe(9990);
});

test.each([
  { left: 1, dead: false },
  { left: 0.7, dead: true },
  { left: 0, dead: true },
])('a monster with $left hit points left is dead: $dead', ({ left, dead }) => {
  const play = startPlay();
  const monster = come(play, { hp: big(8) });
  // A monster counts as dead before it reaches 0: 0.7 hit points are too few to live, while
  // exactly 1 is enough.
  monster.hit(big(8 - left), undefined, false, 0);
  expect([monster.die, play.events('killed').length]).toEqual([dead, Number(dead)]);
});

/** Steps only this monster and returns the steps at which it lost hit points. */
function hurtAt(monster: RoadMonster, steps: number): number[] {
  const times: number[] = [];
  for (let i = 1; i <= steps; i++) {
    const before = monster.hp;
    monster.step();
    // Compares the objects, not their values. This works because a loss puts a new object into
    // `hp`, while a step without one leaves the old object in place.
    if (monster.hp !== before) times.push(i);
  }
  return times;
}

/**
 * For example, a first strike at 59 and a count of 3 give 59, 119 and 179.
 */
const every60 = (first: number, count: number) => Array.from({ length: count }, (_, i) => first + 60 * i);

// The poisons strike for the last time in their final step: 599 steps give ten strikes, from 59 to
// 599. A burn strikes one step later in each second and has no strike at its end, so 479 steps
// give only seven, from 60 to 420.
test.each([
  { type: 'poison', time: 599, expected: every60(59, 10) },
  { type: 'greatPoison', time: 479, expected: every60(59, 8) },
  { type: 'petGreatPoison', time: 1199, expected: every60(59, 20) },
  { type: 'burn', time: 119, expected: [60] },
  { type: 'burn', time: 479, expected: every60(60, 7) },
] as const)('$type of $time steps strikes once a second', ({ type, time, expected }) => {
  const monster = come(startPlay(), { speed: 0.01 });
  monster.addBuff({ type, time, damage: big(1) });
  // 1300 steps outlast the longest effect of 1199, so a strike too many would show up. The low
  // speed keeps the monster on the road meanwhile.
  expect(hurtAt(monster, 1300)).toEqual(expected);
  expect(monster.hasAnyBuff()).toBe(false);
});

interface MergeCase {
  name: string;
  fight?: Fight;
  first: Effect;
  /** Steps between the two effects. */
  wait: number;
  second: Effect;
  /** Steps that the effect lasts after the second one was added. */
  lasts: number;
}

// With stuns the longer remaining time wins, and the times are not added: 120 with 90 left beats a
// new 10. A toughness of 0.5 shortens both stuns to 60. A burn adds up instead: 30 steps are left,
// and the new one brings 480, which makes 510. Because whole seconds are added, the strikes keep
// their rhythm.
test.each<MergeCase>([
  {
    name: 'a longer stun replaces the remaining time',
    first: stun,
    wait: 30,
    second: { type: 'stun', time: 120 },
    lasts: 120,
  },
  {
    name: 'a shorter stun changes nothing',
    first: { type: 'stun', time: 120 },
    wait: 30,
    second: { type: 'stun', time: 10 },
    lasts: 90,
  },
  {
    name: 'tough monsters are stunned for half the time',
    fight: trial({ toughness: 0.5 }),
    first: { type: 'stun', time: 120 },
    wait: 30,
    second: { type: 'stun', time: 120 },
    lasts: 60,
  },
  {
    name: 'a longer burn extends the old one by whole seconds',
    first: { type: 'burn', time: 119, damage: big(1) },
    wait: 89,
    second: { type: 'burn', time: 479, damage: big(9) },
    lasts: 510,
  },
])('merges: $name', ({ fight, first, wait, second, lasts }) => {
  const monster = come(startPlay({ fight }), { speed: 0.01 });
  monster.addBuff(first);
  for (let i = 0; i < wait; i++) monster.step();
  monster.addBuff(second);
  let steps = 0;
  // Counts until no effect of any kind is left, so the number is only meaningful because both
  // effects have the same type.
  while (monster.hasAnyBuff()) {
    monster.step();
    steps++;
  }
  expect(steps).toBe(lasts);
});

test('slows from different causes multiply; from the same cause only the stronger one counts', () => {
  const monster = come(startPlay());
  // Rounded, so that products of fractions can be compared exactly.
  const share = () => Number((monster.speed / monster.baseSpeed).toFixed(6));
  monster.addBuff({ type: 'slow', slow: 0.3, time: 100, id: 7 });
  // Has the same id as the stronger slow, so it is ignored. The share is 0.7 * 0.5 = 0.35, and 0.7
  // once the slow of 50 steps has ended.
  monster.addBuff({ type: 'slow', slow: 0.2, time: 100, id: 7 });
  monster.addBuff({ type: 'slow', slow: 0.5, time: 50, id: 20 });
  expect(share()).toBe(0.35);
  for (let i = 0; i < 50; i++) monster.step();
  expect(share()).toBe(0.7);
  for (let i = 0; i < 50; i++) monster.step();
  expect([share(), monster.marks]).toEqual([1, 0]);
});

test('at the limit of poison stacks, a new dose replaces the one with the least time left', () => {
  const monster = come(startPlay(), { speed: 0.01 });
  // Each dose lasts 60 steps longer and is ten times as strong as the one before. Since the times
  // are all one short of full seconds, the doses strike together in step 59.
  for (let i = 0; i < 6; i++) monster.addBuff({ type: 'greatPoison', time: 59 + 60 * i, damage: big(10 ** i) });
  expect((monster.marks & MARK.poison) !== 0).toBe(true);
  const before = monster.hp.value;
  for (let i = 0; i < 59; i++) monster.step();
  // The sixth dose has replaced the first one. Its damage of 100,000 kills the monster.
  expect(before - monster.hp.value).toBe(10000);
});

test('cannon 135 poisons every new monster and makes other poisons ten times as strong', () => {
  const play = startPlay({ mapIndex: 2, pieces: [piece(1, 35, 4, 4, 6)] });
  const monster = come(play);
  const { damage, source } = play.battle.gods.poison!;
  expect([monster.hasBuff('fieldPoison'), monster.speed / monster.baseSpeed]).toEqual([true, 0.9]);
  // The higher unit gives the monster enough hit points to survive both strikes.
  monster.hp = big(1, 3);
  monster.addBuff({ type: 'poison', time: 60, damage: big(7), source: {} });
  const taken: BigNum[] = [];
  // Can be set this late because the recorder looks up the callback at each event.
  play.on.damaged = (_monster, amount) => taken.push(amount);
  for (let i = 0; i < 60; i++) monster.step();
  expect(source).toBe(play.battle.field.cells[4]![4]);
  // Each poison strikes once within 60 steps, the one from the field first. It keeps its own
  // damage, while the 7 of the added poison becomes 70.
  expect(taken).toEqual([damage, big(70)]);
});

test('explosions of pet 4 set each other off, but each monster explodes only once', () => {
  const play = startPlay();
  const [first, second, third] = [come(play), come(play), come(play, { hp: big(900000) })];
  for (const monster of [first!, second!]) monster.addBuff({ type: 'explosion', per: 0.5, range: 100 });
  // This small hit matters later, because it counts towards the explosion of the second monster.
  second!.hit(big(100), undefined, false, 0);
  first!.hit(big(30000), undefined, false, 0);
  // The explosion runs before the death of its own monster is reported. The second monster dies
  // inside the explosion of the first, so it comes first in the list.
  expect(play.events('killed').map(([monster]) => monster)).toEqual([second, first]);
  // Each explosion deals half of the damage that its monster had taken before.
  expect(900000 - third!.hp.value).toBeCloseTo(15000 + (100 + 15000) / 2, 3);
  expect(third!.hasBuff('fire')).toBe(true);
});

test('an explosion that ends by time happens once, even if it sets off another one that kills its monster', () => {
  const play = startPlay();
  const [first, second, third] = [come(play), come(play), come(play)];
  for (const monster of [first!, second!]) monster.addBuff({ type: 'explosion', per: 0.5, range: 100 });
  first!.hit(big(5000), undefined, false, 0);
  second!.hit(big(9000), undefined, false, 0);
  // Stepping only the first monster lets just its explosion run out. That deals 2500 and brings
  // the second to 11500 damage taken, so it dies and explodes for 5750. This kills the first,
  // which must not explode again: the third loses 8250.
  for (let i = 0; i < 120; i++) first!.step();
  expect(play.events('killed').map(([monster]) => monster)).toEqual([first, second]);
  expect(10000 - third!.hp.value).toBeCloseTo(2500 + (9000 + 2500) / 2, 3);
});

test('cannon 231 gains damage from each victim, but a cannon that replaces it does not', () => {
  const play = startPlay({ pieces: [piece(2, 31, 2, 1, 5)] });
  const cannon = play.battle.field.cells[2]![1]!;
  const start = cannon.damage!.value;
  const victims = [come(play), come(play)];
  for (const monster of victims) monster.addBuff({ type: 'breath', time: 9999999, source: cannon });
  victims[0]!.hit(big(1, 1), undefined, false, 0);
  expect(cannon.damage!.value).toBeCloseTo(2 * start);
  // Stands for another cannon in the same cell. The effect still points to the cell object, so the
  // skill has to be checked when the victim dies.
  cannon.skill = 0;
  victims[1]!.hit(big(1, 1), undefined, false, 0);
  expect(cannon.damage!.value).toBeCloseTo(2 * start);
});

test('a new reduction of hit points by towers replaces the old one', () => {
  const play = startPlay({ env: { monsterHpCut: 0.5, bossHpCut: 2 } });
  const monster = come(play);
  monster.hit(big(1000), undefined, false, 0);
  expect([monster.hp, monster.fullHp]).toEqual([big(4000), big(5000)]);
  play.env.monsterHpCut = 0.2;
  monster.refreshHp();
  // The new cut is applied to the uncut values, not on top of the old cut: 4000 / 0.5 * 0.8 =
  // 6400. The monster keeps its share of 80%.
  expect([monster.hp, monster.fullHp]).toEqual([big(6400), big(8000)]);
  // Type 2 uses the other cut. A cut of 2 would make the hit points negative, but 1% of them
  // remains.
  expect(come(play, { type: 2 }).hp.value).toBeCloseTo(100);
});

test('monsters of a trial regenerate hit points', () => {
  const monster = come(startPlay({ fight: trial({ regeneration: 0.05 }) }), { speed: 0.01 });
  monster.hit(big(700), undefined, false, 0);
  for (let i = 0; i < 1200; i++) monster.step();
  // Healing stops at the full value, so the 700 lost points come back and nothing is added beyond
  // 10000.
  expect(monster.hp).toEqual(big(10000));
});
