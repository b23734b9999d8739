/*
 * Runs `cannonStats` on a table of cases, each of which changes a few inputs and names the
 * attributes it expects. The test fills in the rest with neutral values, looks up the cannon's row
 * and compares just the named attributes, so a case stays silent about side effects on others.
 */
import { expect, test } from 'vitest';
import { type CannonLevels, cannonStats } from '../../src/battle/core/cannonStats.ts';
import type { TypeBuffs } from '../../src/battle/core/model.ts';
import { encodeNum } from '../../src/core/encoding.ts';
import { paoType } from '../../src/data/cannons.ts';
import { NO_BUFFS } from './fixture.ts';

interface Case {
  name: string;
  id: number;
  star?: number;
  /**
   * The expected damages of cannon 101 fit a factor of 1.07 per level: 13 × 1.07^10 = 25.573, and
   * level -1 gives 13 / 1.07 = 12.15.
   */
  level?: number;
  record?: { tf?: number; eq?: string };
  /**
   * Units differ: `towerDamage: 1` and `researchDamage: 100` both double the damage, as the latter
   * is in percent.
   */
  buffs?: Partial<TypeBuffs>;
  factor?: number;
  expected: Record<string, number>;
}

/**
 * Products show how bonuses combine. The five damage buffs and the factor turn 13 into 1404. For
 * critical damage the rune is added before the tower multiplies: (1.5 + 0.5) × 2 = 4. The interval
 * is divided by both: 84 / 1.4 / 2 = 30.
 */
const cases: Case[] = [
  { name: 'base values', id: 101, expected: { damage: 13, interval: 84, critRate: 0.05, critical: 1.5 } },
  { name: 'growth by level', id: 101, level: 10, expected: { damage: 25.573 } },
  { name: 'no research entry', id: 101, level: -1, expected: { damage: 12.15 } },
  { name: 'growth by stars', id: 113, star: 3, expected: { damage: 33928.4, critRate: 0.2 } },
  {
    name: 'damage buffs multiply',
    id: 101,
    buffs: { towerDamage: 1, runeDamage: 0.5, researchDamage: 100, medalDamage: 50, challengeDamage: 0.2 },
    factor: 10,
    expected: { damage: 13 * 2 * 1.5 * 2 * 1.5 * 1.2 * 10 },
  },
  {
    name: 'towers multiply the critical damage',
    id: 101,
    buffs: { runeCrit: 0.5, towerCrit: 1 },
    expected: { critical: 4 },
  },
  {
    name: 'a critical chance above 100% adds damage',
    id: 101,
    buffs: { runeCritRate: 1.2 },
    expected: { critRate: 1.25, damage: 13 * 3.5 },
  },
  {
    name: 'the interval is at least 12 steps',
    id: 136,
    star: 5,
    buffs: { runeInterval: 0.15 },
    expected: { interval: 12 },
  },
  {
    name: 'towers shorten the interval',
    id: 101,
    buffs: { runeInterval: 0.4, towerSpeed: 1 },
    expected: { interval: 30 },
  },
  {
    name: 'towers do not change cannons with heavy shots',
    id: 110,
    buffs: { towerSpeed: 1 },
    expected: { interval: 96 },
  },
  {
    name: 'towers do not change cannons with paralysing shots',
    id: 210,
    buffs: { towerSpeed: 1 },
    expected: { interval: 90 },
  },
  {
    name: 'talent of a cannon with 5 stars',
    id: 213,
    star: 5,
    record: { tf: 0.3 },
    expected: { critRate: 0.1 + 0.2 + 0.15, critical: 6 },
  },
  {
    name: 'no talent below 5 stars',
    id: 213,
    star: 4,
    record: { tf: 0.3 },
    expected: { critRate: 0.25, critical: 1.5 },
  },
  {
    name: 'the talent of a god does not change its attributes',
    id: 131,
    star: 5,
    record: { tf: 1 },
    expected: { critRate: 0.3, critical: 1.5 },
  },
  {
    name: 'four crystals of one grade',
    id: 113,
    star: 1,
    record: { eq: '0_0_0_0' },
    expected: { damage: 7010 * 1.01 * 1.01, critical: 2.5, critRate: 0.11, mingzhong: 0.04, chuantou: 0.03 },
  },
  {
    name: 'a single crystal',
    id: 113,
    star: 1,
    record: { eq: 'n_n_2_n' },
    expected: { damage: 7010, critical: 1.5, mingzhong: 0.06, chuantou: 0 },
  },
];

test.each(cases)('attributes: $name', ({ id, star = 0, level = 0, record, buffs, factor = 1, expected }) => {
  const row = paoType.find((other) => Number(other.id) === id)!;
  // `lv` is the last two digits of the id, 13 for 213. Numbers in the record are encoded, and
  // without `record` in the case there is none at all.
  const growth: CannonLevels = {
    lv: id % 100,
    star,
    level,
    record: record && {
      i: 1,
      l: encodeNum(1),
      star: encodeNum(star),
      eq: record.eq,
      tf: record.tf ? encodeNum(record.tf) : undefined,
    },
  };
  // The case's buffs come last, so they replace the neutral ones.
  const { damage, ...stats } = cannonStats(row, growth, { ...NO_BUFFS, ...buffs }, factor);
  // `value` alone is comparable with the expected number just while the unit is 0.
  expect(damage.unit).toBe(0);
  const found: Record<string, number> = { damage: damage.value, ...stats };
  // Two digits mean a difference below 0.005.
  for (const [name, value] of Object.entries(expected)) expect(found[name], name).toBeCloseTo(value, 2);
});
