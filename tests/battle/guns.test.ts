/*
 * Checks the cannons: when they fire, which monster they aim at, and how level, stars, pets and
 * special fights change their attributes. Most tests get one cannon and some monsters from
 * `openRange`, run a number of steps and compare the cannon with fixed numbers. Some attributes
 * are set directly on the cannon or on `env` to isolate one rule. A changed `env` needs a refresh
 * before the cannon shows it.
 */
import { expect, test } from 'vitest';
import { mergePiece, placePiece, refreshCannon, refreshRange } from '../../src/battle/core/cellPieces.ts';
import { putPiece, removePiece } from '../../src/battle/core/fieldPieces.ts';
import type { BattleEnv, Fight } from '../../src/battle/core/model.ts';
import { encodeNum } from '../../src/core/encoding.ts';
import type { PetRecord } from '../../src/core/records.ts';
import { challenge, trial } from './fixture.ts';
import { openRange } from './shootingRange.ts';

/** Returns the steps at which the cannon fires. */
function fireTimes(range: ReturnType<typeof openRange>, steps: number): number[] {
  // Takes the time from the battle's own clock at the moment of the event, so the numbers do not
  // depend on how the steps are grouped.
  const times: number[] = [];
  range.on.fired = () => times.push(range.battle.time);
  range.steps(steps);
  return times;
}

test.each([
  { doubleSpeed: 0, first: 98 },
  { doubleSpeed: 1, first: 92 },
  { doubleSpeed: 2, first: 89 },
])('a cannon fires after its recoil, at speed $doubleSpeed', ({ doubleSpeed, first }) => {
  const range = openRange({ id: 101, env: { doubleSpeed } });
  // The first shot comes 14, 8 or 5 steps after one interval of 84, depending on the speed. Later
  // shots carry the same delay, so the gap stays 84: at speed 0 the times are 98, 182 and 266.
  expect(fireTimes(range, 300)).toEqual([first, first + 84, first + 168]);
});

test('the recoil does not slow down cannons with the shortest firing interval', () => {
  const range = openRange({ id: 101 });
  // This interval is shorter than the 14 steps of delay in the test above, yet the gaps must stay
  // at 12.
  range.cannon.interval = 12;
  const times = fireTimes(range, 120);
  // Compares neighbouring shots, since the time of the first one does not matter here. Without any
  // shot, the array length would be -1 and the test would throw.
  expect(times.slice(1).map((time, i) => time - times[i]!)).toEqual(Array(times.length - 1).fill(12));
});

test('a cannon aims at the monster nearest to the end in range, but prefers the one that the player has tapped', () => {
  const range = openRange({
    id: 101,
    at: [
      [0, 2],
      [0, 1.5],
      [-1, 0],
    ],
  });
  const [, second, third] = range.monsters;
  range.steps(1);
  // The first monster is 2 cells away and the range of cannon 101 is 1.5, so the second one is
  // chosen.
  expect(range.cannon.target).toBe(second);
  range.battle.wave.focusMonster = third;
  range.steps(84);
  expect(range.cannon.target).toBe(third);
  // To the left and slightly up, because the turret's pivot is below the centre of its cell.
  expect(range.cannon.aim).toBeCloseTo(84.5, 1);
  // The range is 1.5 * 124 = 186, so a move of 200 further to the left puts the tapped monster out
  // of reach. The cannon then falls back to the normal choice, although the focus is still set.
  third!.x -= 200;
  range.steps(20);
  expect(range.cannon.target).toBe(second);
});

test('a shot fades out without doing damage when its target dies', () => {
  const range = openRange({
    id: 201,
    at: [
      [0, 3],
      [0, 2.9],
    ],
  });
  // Hits the target at the very moment of firing, so it is dead while the shot is still on its
  // way. The second monster stands close by to show that the shot does not pass to it.
  range.on.fired = () => range.monsters[0]!.hit(range.cannon.damage!, undefined, false, 0, undefined, true, true);
  range.steps(130);
  expect(range.hits(range.monsters[1]!)).toEqual([]);
  expect(range.battle.shots.list).toEqual([]);
});

test('a critical hit is decided at launch, but some monsters of a trial cancel it', () => {
  const range = openRange({ id: 101 });
  range.cannon.critRate = 1;
  range.shoot(1);
  // Only the fight changes between the two shots. The cannon still has a critical rate of 1, but
  // the second hit loses the factor of 1.5.
  range.battle.fight = trial({ critResistance: 1 });
  range.shoot(1);
  expect(range.hits(range.monsters[0]!)).toEqual([1.5, 1]);
});

test('a merged cannon does nothing and keeps its old attributes until its animation ends', () => {
  const range = openRange({ id: 136, stars: 5 });
  const { battle, cannon } = range;
  range.steps(5);
  expect(battle.shots.list.map(({ kind }) => kind)).toEqual(['laser']);
  mergePiece(battle, cannon, { type: 1, lv: 2 });
  // The id changes from 136 to 102 early, while the old skill 18 stays for 23 steps and the laser
  // is gone. Step 24 brings the new attributes.
  range.steps(23);
  expect(battle.shots.list).toEqual([]);
  expect([cannon.id, cannon.skill]).toEqual([102, 18]);
  range.steps(1);
  expect([cannon.damage, cannon.skill]).toEqual([{ value: 18, unit: 0 }, 0]);
});

const pet = (changes: object) => ({ id: 5, highSkill: false, ...changes }) as PetRecord;

test.each<{ name: string; id: number; env: Partial<BattleEnv>; fight?: Fight; range: number }>([
  { name: 'pet 5 adds half a cell', id: 201, env: { pet: pet({}) }, range: 3.5 },
  { name: 'pet 5 with its high skill adds a whole cell', id: 201, env: { pet: pet({ highSkill: true }) }, range: 4 },
  {
    name: 'the relic of the pet adds range to light cannons',
    id: 101,
    env: { pet: pet({ id: 1, sq5: encodeNum(20) }) },
    range: 1.7,
  },
  {
    name: 'the relic does not change shadow cannons',
    id: 201,
    env: { pet: pet({ id: 1, sq5: encodeNum(20) }) },
    range: 3,
  },
  { name: 'the pet adds nothing in the trial tower', id: 101, env: { pet: pet({}) }, fight: trial(), range: 1.5 },
  { name: 'the pet adds nothing in the Fun Challenge', id: 101, env: { pet: pet({}) }, fight: challenge, range: 1.5 },
])('range: $name', ({ range, name: _, ...options }) => {
  // The name is taken out here so that only real options reach `openRange`.
  const { battle, cannon } = openRange(options);
  expect(cannon.range_ge).toBeCloseTo(range);
  expect(cannon.range).toBeCloseTo(range * 124);
  // A second refresh must start again from the base range. Adding the bonus to the current value
  // would turn 3.5 into 4.
  refreshRange(battle, cannon);
  expect(cannon.range_ge).toBeCloseTo(range);
});

test('gods and pets multiply the damage of all cannons of their type', () => {
  const { battle, env, cannon } = openRange({ id: 101 });
  const other = battle.field.cells[2]![2]!;
  // Placing this piece updates the other cannon by itself, with a factor of 100. The pet adds a
  // factor of 1.5, and removing the piece leaves 13 * 1.5 = 19.5.
  putPiece(battle, other, { type: 1, lv: 34, d: { i: 2, l: encodeNum(1), star: encodeNum(5) } });
  expect(cannon.damage).toEqual({ value: 1300, unit: 0 });
  env.pet = pet({ id: 7 });
  refreshCannon(battle, cannon);
  expect(cannon.damage).toEqual({ value: 1950, unit: 0 });
  removePiece(battle, other);
  expect(cannon.damage).toEqual({ value: 19.5, unit: 0 });
});

test('only the level of a cannon counts in the Fun Challenge', () => {
  const { battle, cannon } = openRange({ id: 108, fight: challenge });
  expect(cannon.damage).toEqual({ value: 80, unit: 0 });
  // Stars, `l` and `fq` in the record are ignored here: the star count becomes 1 and the damage
  // follows from level 16 alone.
  placePiece(battle, cannon, { type: 1, lv: 16, d: { i: 2, l: encodeNum(9), star: encodeNum(7), fq: '0_12' } });
  expect([cannon.damage, cannon.star]).toEqual([{ value: 130, unit: 0 }, 1]);
  expect(battle.shots.list).toEqual([]);
});

test('placing a cannon 217 with more than 5 stars permanently raises the limit of poison stacks', () => {
  const { battle, cannon } = openRange({ id: 217, stars: 7 });
  // The cannon is removed before the check, because the raised limit has to outlast it.
  removePiece(battle, cannon);
  expect(battle.greatPoisonLimit).toBe(9);
});

test('placing a piece that does not exist fails and leaves the cell unchanged', () => {
  const { battle, cannon } = openRange({ id: 101 });
  // Level 0 and level 99 lie on either side of the existing levels.
  expect([0, 99].map((lv) => placePiece(battle, cannon, { type: 1, lv }))).toEqual([false, false]);
  expect(cannon.id).toBe(101);
});
