import { expect, test } from 'vitest';
import { addMonster, buildWave } from '../../src/battle/core/waves.ts';
import { newRecords } from '../../src/core/defaults.ts';
import { FlyingPet } from '../../src/pets/flyingPet.ts';
import type { PetTraits } from '../../src/pets/petRules.ts';
import { big, entry, piece, startPlay } from '../battle/fixture.ts';
import { startGame } from '../startGame.ts';

const PLAIN: PetTraits = {
  kind: 0,
  high: false,
  set: 0,
  damageRate: 2,
  critRate: 0,
  baseCritRate: 0,
  critical: 3,
  interval: 60,
  bossDamage: 0,
  otherDamage: 0,
  blast: 0,
  weakSpot: 0,
  rage: 0,
};

/** Starts a battle with a pet, an idle cannon with damage 10, and only those monsters that the test adds. */
function startWithPet(traits: Partial<PetTraits> = {}) {
  const play = startPlay({ pieces: [piece(1, 1, 2, 2)] });
  const { battle } = play;
  const cannons = battle.field.list.filter(({ isPao }) => isPao);
  for (const cannon of cannons) Object.assign(cannon, { moving: true, baseDamage: big(10) });
  battle.wave.allAdd = true;
  const pet = new FlyingPet();
  battle.pet = pet;
  pet.become({ ...PLAIN, ...traits });
  /** Adds a motionless monster, `away` units to the right of the start. */
  const spawn = (changes: Parameters<typeof entry>[0] = {}, away = 0) => {
    const monster = addMonster(battle, entry({ speed: 0, hp: big(100000), ...changes }));
    monster.x += away;
    return monster;
  };
  /** Returns the damage of every hit on a monster, in order. */
  const damageTo = (monster: ReturnType<typeof spawn>) =>
    play
      .events('damaged')
      .filter(([target]) => target === monster)
      .map(([, damage]) => damage.value);
  return { ...play, pet, cannons, spawn, damageTo };
}

test('the pet shoots at the tapped monster once per interval, with a multiple of the strongest cannon’s damage', () => {
  const { battle, steps, spawn, damageTo, pet } = startWithPet();
  const [first, second] = [spawn(), spawn({}, 200)];
  steps(200);
  expect([new Set(damageTo(first)), damageTo(second)]).toEqual([new Set([20]), []]);
  battle.wave.focusMonster = second;
  const before = damageTo(first).length;
  steps(1000);
  expect(damageTo(first).length - before).toBeLessThanOrEqual(1);
  // One shot takes the interval of 60 steps plus the duration of the attack.
  expect(damageTo(second).length).toBeGreaterThanOrEqual(9);
  expect(damageTo(second).length).toBeLessThanOrEqual(12);
  const { layout, cellSize } = battle.field;
  expect(Math.abs(pet.x)).toBeLessThan((layout.col / 2) * cellSize + 1);
});

test('the pet moves away from monsters below it, even while it shoots, and never leaves the field', () => {
  const { battle, steps, spawn, pet } = startWithPet({ interval: 36 });
  const monsters = Array.from({ length: 5 }, (_, index) => spawn({}, 60 * index));
  const { layout, cellSize } = battle.field;
  let above = 0;
  for (let i = 0; i < 3000; i++) {
    steps(1);
    if (monsters.some(({ x, y }) => Math.hypot(x - pet.x, y - pet.y) < 0.3 * cellSize)) above++;
    expect(Math.abs(pet.y)).toBeLessThanOrEqual((layout.row / 2) * cellSize);
  }
  expect(above).toBeLessThan(100);
});

/** Interval and number of steps for a single attack, including two seconds for its after-effects. */
const ONE = { interval: 240 };
const ONE_ATTACK = 450;

test.each<{
  name: string;
  traits: Partial<PetTraits>;
  boss?: boolean;
  /** Whether another effect is already active on the monster. */
  affected?: boolean;
  /** Damage of each hit on the target, and on the monster beside it. */
  hits: number[];
  beside?: number[];
}>([
  { name: 'poison', traits: { kind: 1 }, hits: [20, 4, 4] },
  { name: 'advanced poison', traits: { kind: 1, high: true }, hits: [20, 8, 8] },
  { name: 'a mark also damages monsters nearby', traits: { kind: 4 }, hits: [20], beside: [4] },
  { name: 'a burst damages all monsters nearby', traits: { kind: 11 }, hits: [20], beside: [20] },
  { name: 'cruelty has no effect on a healthy monster', traits: { kind: 12 }, hits: [20] },
  { name: 'cruelty against a burning monster', traits: { kind: 12, high: true }, affected: true, hits: [60] },
  { name: 'the bracelet against bosses', traits: { bossDamage: 2, otherDamage: 1 }, boss: true, hits: [60] },
  { name: 'the bracelet against other monsters', traits: { bossDamage: 2, otherDamage: 1 }, hits: [40] },
  { name: 'the claw set', traits: { set: 1, damageRate: 0.2, baseCritRate: 1 }, hits: [400, 2] },
  { name: 'critical hits', traits: { critRate: 1 }, hits: [60] },
])('damage of an attack: $name', ({ traits, boss, affected, hits, beside = [] }) => {
  const { steps, spawn, damageTo } = startWithPet({ ...ONE, ...traits });
  const monster = spawn({ type: boss ? 2 : 0 });
  if (affected) monster.addBuff({ type: 'fire', time: 9999 });
  const neighbour = traits.set ? undefined : spawn({}, 40);
  steps(ONE_ATTACK);
  expect(damageTo(monster)).toEqual(hits);
  if (neighbour) expect(damageTo(neighbour)).toEqual(beside);
});

test('the instant kill spares bosses, is tried at most every four seconds, and works without cannons', () => {
  const { steps, spawn, cannons, events } = startWithPet({ kind: 2, high: true, interval: 36 });
  for (const cannon of cannons) cannon.baseDamage = undefined;
  const boss = spawn({ type: 2 });
  steps(3000);
  expect(boss.die).toBe(false);
  boss.remove();
  for (let i = 0; i < 40; i++) spawn();
  steps(24000);
  // About 100 attempts with a chance of 10 % each.
  expect(events('killed').length).toBeGreaterThan(3);
  expect(events('killed').length).toBeLessThan(20);
});

test.each<{ name: string; traits: Partial<PetTraits>; min: number; max: number }>([
  { name: 'without a skill', traits: {}, min: 9, max: 11 },
  { name: 'with the accelerating skill', traits: { kind: 3 }, min: 20, max: 35 },
  { name: 'with double shots', traits: { kind: 10, high: true }, min: 13, max: 19 },
  { name: 'with the swoop set', traits: { set: 8 }, min: 28, max: 34 },
  {
    name: 'with the swoop set, which prevents double shots',
    traits: { set: 8, kind: 10, high: true },
    min: 28,
    max: 34,
  },
])('number of shots in 1000 steps: $name', ({ traits, min, max }) => {
  const { steps, spawn, damageTo } = startWithPet(traits);
  const monster = spawn({ type: 2 });
  steps(1000);
  expect(damageTo(monster).length).toBeGreaterThanOrEqual(min);
  expect(damageTo(monster).length).toBeLessThanOrEqual(max);
});

test('relics strike all monsters, and increase the damage with each kill until the next wave', () => {
  const { battle, steps, spawn, damageTo } = startWithPet({ blast: 100, rage: 2, interval: 9000 });
  const [weak, strong, far] = [spawn({ hp: big(10) }), spawn(), spawn({}, 300)];
  steps(299);
  expect(damageTo(strong)).toEqual([]);
  steps(1);
  expect([weak.die, damageTo(strong), damageTo(far)]).toEqual([true, [200], [200]]);
  steps(300);
  expect(damageTo(strong)).toEqual([200, 600]);
  buildWave(battle);
  battle.wave.allAdd = true;
  steps(300);
  expect(damageTo(strong)).toEqual([200, 600, 200]);
});

test('the pet and its bonuses for cannons are updated when the save changes', async () => {
  const pet = { ...newRecords(0).userData.pet, id: 7 };
  const userData = { stage: 159, bestStage: 159, pet };
  const world = startGame({ save: { userData, boxData: { mapBox: [piece(1, 5, 2, 2)] } } });
  const { boxsMap, PlayerInfo, game } = world;
  const look = async (changes: object) => {
    Object.assign(PlayerInfo.userData.pet, changes);
    PlayerInfo.saveUserData('userData');
    world.frames(2);
    await new Promise(setImmediate);
    world.frames(2);
    const { value } = boxsMap.getHighestDamage();
    return [value, boxsMap.node.parent!.find('pet')?.live ?? false];
  };
  world.seconds(2);
  const [withBonus] = await look({});
  expect(await look({ highSkill: true })).toEqual([(withBonus as number) * (4 / 3), true]);
  expect(await look({ id: 0 })).toEqual([(withBonus as number) / 1.5, true]);
  game.editMap();
  expect(await look({})).toEqual([(withBonus as number) / 1.5, false]);
});
