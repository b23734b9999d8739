import { expect, test } from 'vitest';
import { openFight, startFight } from '../../src/battle/core/fights.ts';
import type { BattleEnv, FightKind, FightWave, WaveEntry } from '../../src/battle/core/model.ts';
import { stageWave, trialWave } from '../../src/battle/core/waveLists.ts';
import { buildWave, clearMonsters, isFieldEmpty, tapMonster } from '../../src/battle/core/waves.ts';
import { mapList } from '../../src/data/mapLayouts.ts';
import { big, createEnv, type Play, piece, startPlay } from './fixture.ts';

/**
 * Describes a wave by the count, hit points, speed and type of its monsters: "3 x 15.592 @0.5 t0, 1 x 23.388 @0.3 t2".
 */
function describeWave(entries: readonly WaveEntry[]): string {
  const kinds = new Map<string, number>();
  for (const { hp, speed, type } of [...entries].sort((a, b) => a.type - b.type || a.speed - b.speed)) {
    const kind = `${Number(hp.value.toPrecision(5))}${hp.unit ? `u${hp.unit}` : ''} @${Number(speed.toFixed(3))} t${type}`;
    kinds.set(kind, (kinds.get(kind) ?? 0) + 1);
  }
  return [...kinds].map(([kind, count]) => `${count} x ${kind}`).join(', ');
}

interface WaveCase {
  stage: number;
  env?: Partial<BattleEnv>;
  mapIndex?: number;
  expected: string;
}

test.each<WaveCase>([
  { stage: 1, expected: '5 x 3.5171 @0.5 t0' },
  { stage: 5, expected: '3 x 15.592 @0.5 t0, 1 x 23.388 @0.3 t2' },
  { stage: 10, expected: '3 x 53.201 @0.5 t0, 2 x 59.851 @0.3 t3' },
  { stage: 21, expected: '5 x 448.03 @0.5 t0' },
  { stage: 99, expected: '6 x 9834.2 @0.5 t0, 1 x 4924.6 @0.8 t1' },
  { stage: 100, expected: '3 x 10034 @0.5 t0, 1 x 5024.6 @0.8 t1, 2 x 13173 @0.4 t3' },
  { stage: 1299, expected: '12 x 10.613u5 @0.5 t0, 13 x 5.3065u5 @0.8 t0' },
  { stage: 2455, expected: '12 x 453.09u10 @0.8 t1, 1 x 2.7186u11 @0.4 t2' },
  { stage: 20001, expected: '25 x 44.067u96 @0.8 t0' },
  { stage: 30, env: { hardChannel: true }, expected: '3 x 1043.9 @0.525 t0, 2 x 1174.4 @0.315 t3' },
  { stage: 401, env: { hardMode: true }, mapIndex: 5, expected: '9 x 1.3615u1 @0.525 t0, 4 x 680780 @0.84 t1' },
])('stage $stage sends $expected', ({ stage, env, mapIndex = 0, expected }) => {
  const { entries } = stageWave(stage, createEnv(env), mapIndex, () => 0.5);
  expect(describeWave(entries)).toBe(expected);
  expect(entries.slice(0, -2).every(({ type }) => type < 2)).toBe(true);
});

test.each([
  { type: 'slt', difficulty: 30, count: 4, expected: '4 x 907.75 @0.5 t0, 1 x 1361.6 @0.45 t2' },
  { type: 'slt', difficulty: 3100, count: 0, expected: '1 x 1.27u14 @0.45 t2' },
  { type: 'mowang', difficulty: 30, count: 4, expected: '1 x 907.75 @0.45 t2' },
  { type: 'mowang', difficulty: 30, count: 4, bossHp: big(7.129, 2), expected: '1 x 7.13u2 @0.45 t2' },
] as const)('the trial $type sends $expected', ({ type, difficulty, count, expected, ...rest }) => {
  const stage = { look: '41', difficulty, monsterNum: count, timeLimit: 60 };
  expect(describeWave(trialWave(type, { stage, ...rest }, createEnv(), 0).entries)).toBe(expected);
});

/** Runs the battle and returns the steps at which an event occurs. */
function moments(play: Play, name: 'portal' | 'banner' | 'cleared', steps: number): number[] {
  const times: number[] = [];
  const start = play.battle.time;
  play.on[name] = () => times.push(play.battle.time - start - 1);
  play.steps(steps);
  return times;
}

test('monsters come one by one, and bosses after a pause', () => {
  const first = startPlay();
  expect(moments(first, 'portal', 600)).toEqual([174, 234, 294, 354, 414]);
  expect(first.events('banner')).toEqual([['关卡 1', false]]);
  expect(moments(startPlay({ env: { stage: 4 } }), 'portal', 700)).toEqual([266, 326, 386, 506]);
  expect(moments(startPlay({ env: { stage: 9 } }), 'portal', 900)).toEqual([266, 326, 386, 506, 686]);
});

const stage = { look: '41', difficulty: 10, monsterNum: 2, timeLimit: 60 };

test.each<{ kind: FightKind; wave: FightWave; times: number[]; looks: string[] }>([
  { kind: 'challenge', wave: { monsters: [{ t: 'boss1', h: 100, s: 0.5 }] }, times: [90], looks: ['boss1'] },
  { kind: 'slt', wave: { stage }, times: [52, 112, 232], looks: ['41', '41', '41'] },
  { kind: 'mowang', wave: { stage }, times: [50], looks: ['41'] },
])('in the special fight $kind they come at once', ({ kind, wave, times, looks }) => {
  const play = startPlay();
  openFight(play.battle, { kind, layout: mapList[3]!, roads: mapList[3]!.initialPath, pieces: [] });
  play.steps(500);
  startFight(play.battle, wave);
  expect(moments(play, 'portal', 300)).toEqual(times);
  expect(play.battle.wave.monstersJs.map(({ look }) => look)).toEqual(looks);
  expect(play.events('banner')).toEqual([]);
});

test('monsters use three roads in turn', () => {
  const play = startPlay({ mapIndex: 29, env: { stage: 30 } });
  play.steps(500);
  const roads = play.events('portal').map(([road]) => road);
  expect(roads).toEqual(roads.map((_, i) => 1 + (i % 3)));
  const { monstersJs } = play.battle.wave;
  expect(monstersJs.length).toBeGreaterThan(3);
  expect(monstersJs.map(({ roadLong }) => roadLong)).toEqual(
    monstersJs.map(({ roadLong }) => roadLong).sort((a, b) => a - b),
  );
});

test('strong cannons clear stage after stage', () => {
  const play = startPlay({ pieces: [piece(1, 6, 2, 1), piece(1, 6, 0, 2), piece(1, 6, 2, 3)] });
  const killed: number[] = [];
  play.on.cleared = () => {
    killed.push(play.events('killed').length);
    play.env.stage++;
    buildWave(play.battle);
  };
  play.steps(70 * 60);
  expect(killed).toEqual([5, 10, 15, 20, 24]);
  expect(play.events('escaped')).toEqual([]);
});

test('when one monster reaches the end, the whole wave escapes', () => {
  const play = startPlay();
  const { battle, env } = play;
  battle.step();
  while (play.events('escaped').length === 0) battle.step();
  const { wave } = battle;
  expect([battle.gameOver, wave.monstersJs.length, wave.monstersJs.every(({ win }) => win)]).toEqual([true, 5, true]);
  const places = wave.monstersJs.map(({ x, y }) => [x, y]);

  // The duration of the escape doesn't depend on the game speed.
  for (let i = 0; i < 53; i++) {
    battle.tick();
    for (let pass = 0; pass < 3; pass++) battle.step();
  }
  expect(wave.monstersJs.map(({ x, y }) => [x, y])).toEqual(places);
  expect(play.events('lost')).toEqual([]);
  play.on.lost = () => expect(isFieldEmpty(wave)).toBe(true);
  battle.tick();
  expect(play.events('lost')).toHaveLength(1);

  // Without a new wave the field stays empty, and no other end is reported.
  play.steps(300);
  expect([play.events('cleared'), play.events('lost').length, isFieldEmpty(wave), battle.gameOver]).toEqual([
    [],
    1,
    true,
    false,
  ]);
  env.stage = 3;
  buildWave(battle);
  expect(moments(play, 'portal', 200)).toEqual([174]);
});

test('removing all monsters restarts the wave without reporting its end', () => {
  const play = startPlay();
  const { battle } = play;
  while (play.events('escaped').length === 0) play.steps(1);
  clearMonsters(battle);
  play.steps(450);
  expect([battle.wave.monstersJs.length > 2, play.events('lost'), play.events('cleared')]).toEqual([true, [], []]);
  expect(battle.wave.allAdd).toBe(true);
  clearMonsters(battle);
  play.steps(450);
  expect([battle.wave.monstersJs.length > 2, play.events('cleared')]).toEqual([true, []]);
});

test('monsters stand still while the wave is paused', () => {
  const play = startPlay();
  play.steps(300);
  play.env.wavePaused = true;
  const { wave } = play.battle;
  const before = [wave.time, ...wave.monstersJs.map(({ x, y, time }) => [x, y, time])];
  play.steps(300);
  expect([wave.time, ...wave.monstersJs.map(({ x, y, time }) => [x, y, time])]).toEqual(before);
});

test('cannons aim at a tapped monster until the next tap on it, or until it dies', () => {
  const play = startPlay({ pieces: [piece(1, 1, 2, 1)] });
  const { battle } = play;
  while (battle.wave.monstersJs.length < 2) play.steps(1);
  const last = battle.wave.monstersJs[1]!;
  tapMonster(battle, last);
  expect([battle.wave.focusMonster, last.focused]).toEqual([last, true]);
  tapMonster(battle, last);
  expect([battle.wave.focusMonster, last.focused]).toEqual([undefined, false]);
  tapMonster(battle, last);
  last.hit(last.hp, undefined, false, 0);
  expect(battle.wave.focusMonster).toBeUndefined();
});

test('the same seed gives the same battle, step for step', () => {
  const run = (seed: number) => {
    const pieces = [113, 214, 109, 210, 132, 235, 212, 211].map((id, i) => {
      const { x, y } = { x: [1, 3, 0, 1, 4, 0, 2, 3][i]!, y: [0, 0, 1, 3, 3, 3, 3, 3][i]! };
      return piece(id < 200 ? 1 : 2, id % 100, x, y, 6, { fq: `${i}_4` });
    });
    const play = startPlay({ seed, mapIndex: 2, env: { stage: 260 }, pieces });
    play.steps(2000);
    const { wave, shots } = play.battle;
    const hits = play.events('damaged').map(([monster, damage, , crit]) => [monster.serial, damage, crit]);
    return JSON.stringify([
      hits,
      wave.monstersJs.map(({ x, y, hp }) => [x, y, hp]),
      shots.list.map(({ x, y }) => [x, y]),
    ]);
  };
  expect(run(5)).toBe(run(5));
  expect(run(5)).not.toBe(run(6));
});
