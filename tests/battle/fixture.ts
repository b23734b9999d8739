import { createBattle } from '../../src/battle/core/battle.ts';
import type {
  Battle,
  BattleEnv,
  BattleEvents,
  Fight,
  Traits,
  TypeBuffs,
  WaveEntry,
} from '../../src/battle/core/model.ts';
import { openOwnField } from '../../src/battle/core/ownField.ts';
import { buildWave } from '../../src/battle/core/waves.ts';
import { encodeNum } from '../../src/core/encoding.ts';
import type { BoxData, MapRecord, PieceType, Records } from '../../src/core/records.ts';
import { paoType } from '../../src/data/cannons.ts';

type Mutable<T> = { -readonly [K in keyof T]: T[K] };

export const NO_BUFFS: TypeBuffs = {
  towerCrit: 0,
  towerDamage: 0,
  towerSpeed: 0,
  runeCrit: 0,
  runeDamage: 0,
  runeCritRate: 0,
  runeInterval: 0,
  researchDamage: 0,
  medalDamage: 0,
  challengeDamage: 0,
};

/** Creates the environment of a player without boosts. Tests override what they need. */
export const createEnv = (changes: Partial<BattleEnv> = {}): Mutable<BattleEnv> => ({
  stage: 0,
  doubleSpeed: 0,
  doubleDamage: false,
  tzSkill: 0,
  hardMode: false,
  hardChannel: false,
  wavePaused: false,
  editing: false,
  pet: undefined,
  bossHpCut: 0,
  monsterHpCut: 0,
  getAttrById: (id) => paoType.find((row) => row.id === String(id)),
  getResearchLvById: () => 0,
  getPaoLvDamage: () => 0,
  buffs: { light: NO_BUFFS, shadow: NO_BUFFS, factor: 1 },
  ...changes,
});

/** Creates a trial whose wave is running. */
export const trial = (traits: Traits = {}, more: Partial<Fight> = {}): Fight => ({
  kind: 'slt',
  levelsOnly: false,
  pet: false,
  running: true,
  time: 0,
  limit: Number.POSITIVE_INFINITY,
  traits,
  losses: 0,
  ...more,
});

export const challenge = trial({}, { kind: 'challenge', levelsOnly: true });

type EventName = keyof BattleEvents;
const EVENTS: EventName[] = [
  'sound',
  'damaged',
  'dodged',
  'shaken',
  'fired',
  'killed',
  'portal',
  'banner',
  'escaped',
  'lost',
  'cleared',
  'ended',
];

/** Creates the record of a piece on the field. Above level 12 it is a star cannon with the given stars. */
export const piece = (type: PieceType, lv: number, x: number, y: number, stars = 1, more: object = {}): MapRecord => ({
  type,
  lv,
  x,
  y,
  ...(lv > 12 && { d: { i: 100 * x + y, l: encodeNum(1), star: encodeNum(stars), ...more } }),
});

export interface Play {
  battle: Battle;
  env: Mutable<BattleEnv>;
  records: Pick<Records, 'userData' | 'boxData' | 'mapPathData'> & { saveUserData(key: string): void };
  saved: string[];
  /** Additional callbacks of a test. All events are recorded in any case. */
  on: Partial<BattleEvents>;
  /** Returns the arguments of all events with this name so far. */
  events<K extends EventName>(name: K): Parameters<BattleEvents[K]>[];
  steps(count: number): void;
}

export interface PlayOptions {
  env?: Partial<BattleEnv>;
  /** Applies the rules of a special fight, but on the player's own field. */
  fight?: Fight;
  seed?: number;
  mapIndex?: number;
  bestStage?: number;
  pieces?: MapRecord[];
  boxData?: Partial<BoxData>;
  mapPathData?: Records['mapPathData'];
}

/** Starts a battle without a screen, on the player's own field with its first wave. */
export function startPlay(options: PlayOptions = {}): Play {
  const { env: changes, fight, seed = 1, mapIndex = 0, pieces = [], ...saves } = options;
  const env = createEnv(changes);
  const calls = new Map<EventName, unknown[][]>(EVENTS.map((name) => [name, []]));
  const on: Partial<BattleEvents> = {};
  const record =
    (name: EventName) =>
    (...args: unknown[]) => {
      calls.get(name)!.push(args);
      (on[name] as ((...args: unknown[]) => void) | undefined)?.(...args);
    };
  const events = Object.fromEntries(EVENTS.map((name) => [name, record(name)])) as unknown as BattleEvents;
  const battle = createBattle(env, events, seed);
  const saved: string[] = [];
  const play: Play = {
    battle,
    env,
    on,
    saved,
    records: {
      userData: { bestStage: saves.bestStage ?? env.stage, NV: 5000 } as Records['userData'],
      boxData: {
        mapBox: pieces,
        haveBoxType1: [],
        haveBoxType2: [],
        haveBoxType3: [],
        talouData: { createTime: 0, lvUpTime: 0 },
        ...saves.boxData,
      },
      mapPathData: saves.mapPathData ?? null,
      saveUserData: (key) => saved.push(key),
    },
    events: (name) => calls.get(name) as never,
    /** Runs ticks with one step each, in the same order as the page. */
    steps(count) {
      for (let i = 0; i < count; i++) {
        battle.tick();
        battle.step();
      }
    },
  };
  openOwnField(battle, play.records, mapIndex);
  buildWave(battle);
  battle.fight = fight;
  return play;
}

export const big = (value: number, unit = 0) => ({ value, unit });

/** Creates the wave entry of a monster on the first road. */
export const entry = (changes: Partial<WaveEntry> = {}): WaveEntry => ({
  hp: big(1000),
  speed: 0.5,
  type: 0,
  roadIndex: 1,
  ...changes,
});
