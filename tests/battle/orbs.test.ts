import { expect, test } from 'vitest';
import { placePiece, resetForWave } from '../../src/battle/core/cellPieces.ts';
import { restoreAllOrbs } from '../../src/battle/core/fieldPieces.ts';
import { type Orb, removeOrbs } from '../../src/battle/core/orbs.ts';
import { encodeNum } from '../../src/core/encoding.ts';
import { challenge } from './fixture.ts';
import { openRange, type Place } from './shootingRange.ts';

/** A place on the path of the orbs where none of them starts. */
const ON_RING: Place[] = [[Math.cos(1), Math.sin(1)]];

const orbsOf = ({ battle }: ReturnType<typeof openRange>) =>
  battle.shots.list.filter(({ kind }) => kind === 'orb') as Orb[];

test.each([
  { fq: '2_7', orbs: 7, turn: 200, hits: [2] },
  { fq: '8_7', orbs: 7, turn: 200, hits: [1] },
  { fq: '0_4', orbs: 4, turn: 300, hits: [8] },
  { fq: '6_4', orbs: 4, turn: 300, hits: [4] },
  { fq: '2_12', orbs: 12, turn: 120, hits: [2] },
  { fq: '12_3', orbs: 0, turn: 100, hits: [] },
  { fq: '3', orbs: 0, turn: 100, hits: [] },
  { fq: '2_99999', orbs: 12, turn: 120, hits: [2] },
])('each orb of ring $fq hits a monster once per turn', ({ fq, orbs, turn, hits }) => {
  const range = openRange({ id: 134, stars: 5, fq, at: ON_RING });
  range.cannon.moving = true;
  expect(orbsOf(range)).toHaveLength(orbs);
  range.steps(turn);
  expect(range.hits(range.monsters[0]!)).toEqual(Array(orbs).fill(hits[0]));
});

test('orbs of kind 1 do more damage to monsters with a status effect', () => {
  const range = openRange({ id: 134, stars: 5, fq: '1_1', at: [...ON_RING, ...ON_RING] });
  range.monsters[0]!.addBuff({ type: 'slow', slow: 0.1, time: 999, id: 1 });
  range.cannon.moving = true;
  range.steps(299);
  expect(range.monsters.map(range.hits)).toEqual([[5], [2]]);
});

test('orbs of kind 4 gain damage with each turn without a hit, until the next wave', () => {
  const range = openRange({ id: 134, stars: 5, fq: '4_1', at: [] });
  range.cannon.moving = true;
  range.steps(3 * 300);
  range.add(...ON_RING[0]!);
  range.steps(2 * 300);
  resetForWave(range.battle, range.cannon);
  range.steps(300);
  expect(range.hits(range.monsters[0]!)).toEqual([3.2, 3.2, 2]);
});

test('orbs of kind 5 gain damage with each hit, up to a limit', () => {
  const range = openRange({ id: 134, stars: 5, fq: '5_2', at: ON_RING });
  range.cannon.moving = true;
  range.steps(60 * 300);
  const hits = range.hits(range.monsters[0]!);
  expect(hits.slice(0, 3)).toEqual([2, 2.1, 2.2]);
  expect(hits.at(-1)).toBeCloseTo(10, 0);
  expect(hits.at(-1)).toBe(hits.at(-20));
});

test('all orbs can be removed and restored, but there are none in the Fun Challenge', () => {
  const range = openRange({ id: 134, stars: 5, fq: '2_3', at: [] });
  const count = (change: (battle: typeof range.battle) => void) => {
    change(range.battle);
    return orbsOf(range).length;
  };
  expect([count(({ shots }) => shots.clear()), count(restoreAllOrbs), count(restoreAllOrbs)]).toEqual([0, 3, 3]);
  range.battle.fight = challenge;
  expect(count(restoreAllOrbs)).toBe(0);
});

test('removing the orbs of one cannon keeps those of the others', () => {
  const range = openRange({ id: 113, stars: 1, fq: '2_3', at: [] });
  const { battle, cannon } = range;
  battle.shots.clear();
  const other = battle.field.cells[0]![2]!;
  placePiece(battle, other, { type: 1, lv: 13, d: { i: 2, l: encodeNum(1), star: encodeNum(1), fq: '2_5' } });
  removeOrbs(battle, cannon);
  expect(orbsOf(range)).toHaveLength(5);
  expect(orbsOf(range).every((orb) => orb.cannon === other)).toBe(true);
});
