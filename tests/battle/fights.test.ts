/*
 * Drives battles without a screen to check how a fight is opened, started, ended and left, and
 * what a pet does in fights and ordinary waves. `open` lays a fight field over a play whose own
 * field holds one level 5 cannon, and `end` steps that play until the next result arrives. Time
 * passes only through `play.steps`, so a test can act between two steps. The recorded events and
 * the state of `battle` then show the outcome.
 */
import { expect, test } from 'vitest';
import { leaveFight, openFight, startFight } from '../../src/battle/core/fights.ts';
import type { BattlePet, FightKind, FightWave, PetShot, TrialStage } from '../../src/battle/core/model.ts';
import { openOwnField, recalculateRoads, switchToLargerMap } from '../../src/battle/core/ownField.ts';
import { addMonster, buildWave } from '../../src/battle/core/waves.ts';
import type { MapRecord } from '../../src/core/records.ts';
import { mapList } from '../../src/data/mapLayouts.ts';
import { big, entry, type Play, piece, startPlay } from './fixture.ts';

/**
 * The pieces passed in may not all survive: opening the fight takes those that stand on the road
 * or portal out of this same array.
 */
function open(kind: FightKind, pieces: MapRecord[] = []): Play {
  const play = startPlay({ pieces: [piece(1, 5, 2, 1)] });
  openFight(play.battle, { kind, layout: mapList[2]!, roads: mapList[2]!.initialPath, pieces });
  return play;
}

/** Runs until a fight has ended and returns its result. */
function end(play: Play): unknown {
  // Remembers how many results exist, so in a second round the old one is not returned again. If
  // nothing ends within 5000 steps, the result is undefined and the comparison in the test fails.
  const before = play.events('ended').length;
  for (let i = 0; i < 5000 && play.events('ended').length === before; i++) play.steps(1);
  return play.events('ended')[before]?.[0];
}

/**
 * A function, so that each fight gets records of its own that opening the field may change.
 */
const guards = () => [piece(1, 12, 2, 2), piece(1, 12, 3, 0)];
const stage = (changes: Partial<TrialStage> = {}): TrialStage => ({
  look: '41',
  difficulty: 1,
  monsterNum: 2,
  timeLimit: 60,
  ...changes,
});
const fixed: FightWave = { monsters: [100, 50].map((h) => ({ t: '10', h, s: 0.5 })) };

test.each<{ name: string; kind: FightKind; wave: FightWave; won: boolean; left?: number }>([
  { name: 'all monsters are dead', kind: 'challenge', wave: fixed, won: true },
  { name: 'all monsters are dead', kind: 'slt', wave: { stage: stage() }, won: true },
  { name: 'a monster gets through', kind: 'challenge', wave: fixed, won: false, left: 100 },
  { name: 'time runs out', kind: 'slt', wave: { stage: stage({ timeLimit: 3 }) }, won: false, left: 3.517 },
  {
    name: 'time runs out before the monster has come',
    kind: 'mowang',
    wave: { stage: stage({ timeLimit: 0.5 }), bossHp: big(700) },
    won: false,
    left: 700,
  },
  {
    name: 'the demon king gets through with the hit points left from earlier fights',
    kind: 'mowang',
    wave: { stage: stage(), bossHp: big(700) },
    won: false,
    left: 700,
  },
])('a fight of $kind ends when $name, and may start again', ({ kind, wave, won, left }) => {
  // Without guards nothing can hurt the monsters, so a lost round must report a damage of exactly
  // 0.
  const play = open(kind, won ? guards() : []);
  play.steps(600);
  expect(play.events('portal')).toEqual([]);
  // The second round runs on the field that the first one left behind, so leftover time, monsters
  // or hit points would change its result.
  for (let round = 0; round < 2; round++) {
    startFight(play.battle, wave);
    expect(end(play)).toEqual(
      won ? { won } : { won, hp: { value: expect.closeTo(left!, 2), unit: 0 }, damage: big(0) },
    );
    // After the end the battle keeps stepping, but no further monster may come and no second
    // result may be reported.
    play.steps(600);
    expect([play.battle.fight?.running, play.battle.wave.monstersJs]).toEqual([false, []]);
  }
  // A fight reports only through `ended`. The events for ordinary waves stay silent, whether it is
  // won or lost.
  expect([play.events('ended').length, play.events('cleared'), play.events('lost')]).toEqual([2, [], []]);
});

test('a lost fight reports the damage that the monster has taken', () => {
  const play = open('mowang', [piece(1, 1, 2, 2)]);
  startFight(play.battle, { stage: stage(), bossHp: big(700) });
  const { hp, damage } = end(play) as { hp: { value: number }; damage: { value: number } };
  expect(damage.value).toBeGreaterThan(10);
  // The 700 hit points are split between the two values, so nothing is lost or counted twice.
  expect(hp.value + damage.value).toBeCloseTo(700);
});

test("leaving a fight restores the player's own field, whatever was called during the fight", () => {
  const lineUp = [piece(1, 1, 2, 2), piece(1, 2, 2, 1), piece(1, 3, 0, 2)];
  const play = open('slt', lineUp);
  const { battle, records } = play;
  const { field } = battle;
  // The other two pieces were on the road and on the portal, so they were removed.
  expect([lineUp.length, field.cells[2]![2]!.lv, field.cells[2]![1]!.lv]).toEqual([1, 1, -1]);
  // A deep copy, because a later change inside the live records would otherwise change the
  // expected value too.
  const before = structuredClone([records.boxData, records.mapPathData]);

  startFight(battle, { stage: stage() });
  play.steps(150);
  // These four calls belong to the player's own field. During a fight they must neither replace
  // the field nor touch the two monsters on the road.
  openOwnField(battle, records);
  recalculateRoads(battle, records);
  switchToLargerMap(battle, records, 1);
  buildWave(battle);
  expect([battle.field, battle.wave.monstersJs.length]).toEqual([field, 2]);

  leaveFight(battle, records);
  play.steps(600);
  expect([records.boxData, records.mapPathData]).toEqual(before);
  expect([battle.field.layout, battle.field.cells[2]![1]!.lv]).toEqual([mapList[0], 5]);
  expect([battle.wave.monstersJs, play.events('ended')]).toEqual([[], []]);
  // Ordinary waves work again once the fight has been left.
  buildWave(battle);
  play.steps(250);
  expect(battle.wave.monstersJs.length).toBeGreaterThan(0);
});

/** Creates a pet that shoots once a second at the first monster in the list. */
function createPet(skill: PetShot['onHit'] = undefined): BattlePet & { kills: number; turns: number } {
  return {
    isFighting: false,
    kills: 0,
    turns: 0,
    step(battle) {
      const target = battle.wave.monstersJs[0];
      // One shot every 60 steps, and none while the list is empty or its first monster is already
      // dead.
      if (battle.time % 60 > 0 || !target || target.die) return;
      battle.firePetBullet({ x: 0, y: 0, target, damage: big(10), critRate: 0, critical: 2, onHit: skill });
    },
    newStageTurn() {
      this.turns++;
    },
    killed() {
      this.kills++;
    },
  };
}

test('the pet takes part in waves and is told about its kills', () => {
  const play = startPlay();
  const pet = createPet();
  play.battle.pet = pet;
  buildWave(play.battle);
  play.steps(700);
  expect([pet.turns, pet.kills, play.events('killed').length, play.events('cleared').length]).toEqual([1, 5, 5, 1]);
});

test('the skill of the pet can change its hits', () => {
  const play = startPlay();
  const { battle } = play;
  const pet = createPet((hit, monster) => {
    hit.damage = big(monster.hasAnyBuff() ? 40 : 20);
    hit.burst(30);
    monster.addBuff({ type: 'fire', time: 500 });
  });
  battle.pet = pet;
  // The pet shoots at the first entry of the list, so the monster at offset 0 has to be added
  // first. The tiny speed keeps the distances practically fixed.
  const [first, near, far] = [0, 50, 200].map((x) => {
    const monster = addMonster(battle, entry({ speed: 0.0001 }));
    monster.x += x;
    return monster;
  });
  play.steps(170);
  // The first hit finds no effect and deals 20, the second finds the fire and deals 40. The burst
  // passes the same 60 on to the monster 50 away, but does not reach the one at 200.
  expect([first, near, far].map((monster) => 1000 - monster!.hp.value)).toEqual([60, 60, 0]);
});

test.each<{ kind: FightKind; joins: boolean }>([
  { kind: 'challenge', joins: false },
  { kind: 'slt', joins: false },
  { kind: 'mowang', joins: true },
])('the pet takes part in a fight of kind $kind: $joins', ({ kind, joins }) => {
  const play = open(kind);
  const pet = createPet();
  play.battle.pet = pet;
  // Opening the field is not enough: the pet may join only after the fight has been started.
  play.steps(1);
  expect(pet.isFighting).toBe(false);
  startFight(play.battle, kind === 'challenge' ? fixed : { stage: stage() });
  play.steps(1);
  expect(pet.isFighting).toBe(joins);
});
