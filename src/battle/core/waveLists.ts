import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import { pvpXZ2 } from '../../core/values.ts';
import type { BattleEnv, FightKind, FixedMonster, MonsterType, TrialWave, WaveEntry } from './model.ts';

/** The monsters of each wave. These functions only create lists and don't touch the battle. */

export interface WaveList {
  entries: WaveEntry[];
  /** Additional steps before the first monster. */
  bossTime: number;
}

/** From this stage on, hit points are too large for plain numbers. */
const BIG_STAGE = 20000;
const GROWTH = 1.0343;
const BOSS_TIME = 92;
/** If a wave has more fast monsters than this, they use the picture of normal ones. */
const MAX_FAST_LOOKS = 12;

const entry = (hp: BigNum, speed: number, type: MonsterType): WaveEntry => ({ hp, speed, type, roadIndex: 1 });

const rounded = (hp: BigNum): BigNum => ({ value: pvpXZ2(hp.value), unit: hp.unit });

/** Returns the factors for hit points and speed, which depend on the stage, the channel and the map. */
function factorsOf(
  stage: number,
  { hardChannel, hardMode }: BattleEnv,
  mapIndex: number,
): { hp: number; speed: number } {
  if (hardMode && mapIndex >= 5) {
    return { hp: 1.2 + 0.3 * (mapIndex - 4), speed: Math.min(1.2, 1.05 + 0.02 * (mapIndex - 5)) };
  }
  const hp = stage < 21 ? 0.5 : 1;
  if (!hardChannel) return { hp, speed: 1 };
  return { hp: stage > 15 ? hp * Math.min(1.2, 1 + 0.01 * (stage - 15)) : hp, speed: 1.05 };
}

function hpOf(stage: number, factor: number): { normal: BigNum; fast: BigNum } {
  const square = stage * stage;
  if (stage < BIG_STAGE) {
    const grown = GROWTH ** stage;
    return {
      normal: NumMath.numberEToNum((5 + grown + square) * factor),
      fast: NumMath.numberEToNum(((20 + grown + square) * factor) / 2),
    };
  }
  const normal = NumMath.multi(NumMath.add(NumMath.pow(GROWTH, stage), square), factor);
  return { normal, fast: NumMath.multi(normal, 0.5) };
}

/** Returns the number of normal and fast monsters in a stage, not counting bosses. */
function countsOf(stage: number, boss: boolean): { normal: number; fast: number } {
  const share = boss ? 0.5 : 1;
  return {
    normal: stage < 1000 ? Math.round((5 + stage / 100) * share) : Math.max(0, 25 - Math.round(stage / 100)),
    fast: Math.min(25, Math.round((stage / 100) * share)),
  };
}

function shuffle(entries: WaveEntry[], random: () => number): void {
  for (let i = entries.length - 1; i >= 0; i--) {
    const other = Math.floor(random() * (i + 1));
    [entries[i], entries[other]] = [entries[other], entries[i]];
  }
}

/** Creates the wave of a stage, counted from 1. Every fifth stage has one boss, every tenth has two. */
export function stageWave(stage: number, env: BattleEnv, mapIndex: number, random: () => number): WaveList {
  const boss = stage % 5 === 0;
  const factors = factorsOf(stage, env, mapIndex);
  const hp = hpOf(stage, factors.hp);
  const counts = countsOf(stage, boss);
  const entries: WaveEntry[] = [];
  for (let i = 0; i < counts.normal; i++) entries.push(entry(hp.normal, 0.5 * factors.speed, 0));
  const fastType = counts.fast > MAX_FAST_LOOKS ? 0 : 1;
  for (let i = 0; i < counts.fast; i++) entries.push(entry(hp.fast, 0.8 * factors.speed, fastType));
  shuffle(entries, random);
  if (!boss) return { entries, bossTime: 0 };

  const bossHp = NumMath.add(NumMath.multi(hp.normal, 0.5 * counts.normal), NumMath.multi(hp.fast, 0.5 * counts.fast));
  const speed = Math.min(0.3 + Math.round(stage / 200) / 10, 0.4) * factors.speed;
  if (stage % 10 === 0) {
    for (let i = 0; i < 2; i++) entries.push(entry(NumMath.multi(bossHp, 0.75), speed, 3));
  } else entries.push(entry(bossHp, speed, 2));
  return { entries, bossTime: BOSS_TIME };
}

/** Returns the hit points of a normal monster in a stage. The demon king has the same. */
export const normalMonsterHp = (stage: number, env: BattleEnv, mapIndex: number): BigNum =>
  rounded(hpOf(stage, factorsOf(stage, env, mapIndex).hp).normal);

/** Creates the wave of a trial: some monsters and a boss in the trial tower, or only the demon king. */
export function trialWave(
  kind: FightKind,
  { stage: { difficulty, monsterNum, look }, bossHp }: TrialWave,
  env: BattleEnv,
  mapIndex: number,
): WaveList {
  const factors = factorsOf(difficulty, env, mapIndex);
  const { normal } = hpOf(difficulty, factors.hp);
  const boss = (hp: BigNum): WaveEntry => ({ ...entry(rounded(hp), 0.45 * factors.speed, 2), look });
  if (kind === 'mowang') return { entries: [boss(bossHp ?? normal)], bossTime: 0 };

  const other = (): WaveEntry => ({ ...entry(normal, 0.5 * factors.speed, 0), look });
  const entries = Array.from({ length: monsterNum }, other);
  // On high floors the number of normal monsters falls to 0, which would leave the boss without hit points.
  const weight = Math.max(1, countsOf(difficulty, true).normal);
  entries.push(boss(NumMath.multi(normal, 0.5 * weight)));
  return { entries, bossTime: BOSS_TIME };
}

export const fixedWave = (monsters: readonly FixedMonster[]): WaveList => ({
  entries: monsters.map(({ t, h, s }) => ({ ...entry(NumMath.turnToNum(h), s, 0), look: t })),
  bossTime: 0,
});
