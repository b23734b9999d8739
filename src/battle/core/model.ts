import type { CannonRow } from '../../contracts/services.ts';
import type { BigNum, Cell, MapRecord, PetRecord, PieceDetail, RoadRecord } from '../../core/records.ts';

/**
 * What the parts of the battle know of each other. The battle is a core of plain objects: it steps without a
 * screen, draws its chance from its own seeded stream and tells its listener what happened.
 *
 * Positions count from the middle of the field in design units as seen on the screen (the field's scale applied),
 * x to the right and y up. Times count battle steps, 60 to a second of game time.
 */

/** The ground of a battlefield. A special fight's map says no more of itself. */
export interface MapGround {
  row: number;
  col: number;
  /** Absent for one road. */
  roads?: 2 | 3;
  start1: Cell;
  start2?: Cell;
  start3?: Cell;
  end: Cell;
  stoneList: Cell[];
  stoneType: number[];
}

/** One of the player's own maps. */
export interface MapLayout extends MapGround {
  initialPath: RoadRecord;
  initialBoxs: (Cell & { type: 1 | 2 })[];
}

export type TileKind = 'none' | 'road' | 'start' | 'end' | 'stone';

/** A colour as 0xRRGGBB. */
export type Colour = number;

/** 0 light, 1 shadow, 2 lightning, 99 the pet, 100 its periodic strike; none for damage over time. */
export type HitKind = 0 | 1 | 2 | 99 | 100 | undefined;

/** Whoever a hit is charged to: a cannon's cell or the pet. */
export interface HitSource {
  isPao?: boolean;
  type?: number;
  lv?: number;
  star?: number;
  skill?: number;
  tf?: number;
  damage?: BigNum;
  critRate?: number;
  critical?: number;
  /** Chance to hit in spite of a dodge. */
  mingzhong?: number;
  /** Share of an immunity that is ignored. */
  chuantou?: number;
  /** Chance that a shot also takes a quarter of what the monster has left. */
  weakSpot?: number;
  /** Hears of each monster that one of its hits has killed. */
  killed?(monster: Monster): void;
}

export type EffectKind =
  | 'poison'
  | 'chengPoision'
  | 'greatPoison'
  | 'petGreatPoison'
  | 'slow'
  | 'lock'
  | 'mabi'
  | 'freeze'
  | 'burn'
  | 'fire'
  | 'biaoji'
  | 'haila'
  | 'pet_4'
  | 'xi';

/** A status effect as it is handed to a monster; the monster keeps its own copy. */
export interface Effect {
  type: EffectKind;
  time?: number;
  damage?: BigNum;
  source?: HitSource;
  slow?: number;
  /** Origin of a slow: slows of different origins multiply. */
  id?: number;
  per?: number;
  range?: number;
}

/** 0 normal, 1 fast, 2 boss, 3 twin boss. */
export type MonsterType = 0 | 1 | 2 | 3;

export interface WaveEntry {
  hp: BigNum;
  /** Cells a second. */
  speed: number;
  type: MonsterType;
  roadIndex: 1 | 2 | 3;
  /** Picture key of fixed lists ("00" to "61", "boss0" to "boss2"). */
  spName?: string;
}

export interface Monster {
  readonly serial: number;
  readonly type: MonsterType;
  readonly isBoss: boolean;
  /** Picture key: map group and look, or "boss0" to "boss2". */
  readonly look: string;
  x: number;
  y: number;
  /** 1 looks right, -1 left. */
  facing: 1 | -1;
  hp: BigNum;
  oHp: BigNum;
  hpPer: number;
  speed: number;
  oSpeed: number;
  /** Way left to the end. */
  roadLong: number;
  /** Half its width: range tests add it. */
  volume: number;
  /** Dead, also while the death animation runs. */
  die: boolean;
  /** Escaping: neither moves nor takes hits. */
  win: boolean;
  /** It reached the end of its road. */
  readonly arrived: boolean;
  /** Steps since it came, for walk poses; steps since its death for the death animation. */
  time: number;
  /** Steps until the hit-point bar hides. */
  hpTime: number;
  focused: boolean;
  /** The marks of its status effects as bits, see `MARK` in effects.ts. */
  readonly marks: number;
  /** Share of its full hit points that it regains every 600 steps. */
  huifu: number;

  hit(
    damage: BigNum,
    colour: Colour | undefined,
    crit: boolean,
    kind: HitKind,
    source?: HitSource,
    silent?: boolean,
    instantKill?: boolean,
  ): void;
  addBuff(effect: Effect): void;
  /** All false for a dead monster. */
  checkHaveBuff(kind: EffectKind): boolean;
  hasAnyBuff(): boolean;
  /** Stunned or frozen. */
  checkHaveYunFreeze(): boolean;
  /** Applies what towers take off the hit points at present. */
  refreshHp(): void;
  step(): void;
  /** Taken off the field without dying of it. */
  remove(): void;
}

/** One square of the battlefield and the cannon or tower on it. */
export interface MapCell extends HitSource {
  readonly x: number;
  readonly y: number;
  /** Middle of the cell. */
  readonly px: number;
  readonly py: number;

  tile: TileKind;
  /** Start, end or stone: nothing may stand here. */
  cantSet: boolean;
  isRoad: boolean;
  stoneType: number;

  /** -1 when empty. */
  type: -1 | 1 | 2 | 3;
  lv: number;
  /** 100 x type + level of a cannon, else 0. */
  id: number;
  d: PieceDetail | undefined;
  star: number;
  isPao: boolean;
  isTalou: boolean;

  damage: BigNum | undefined;
  oDamage: BigNum | undefined;
  interval: number;
  critRate: number;
  critical: number;
  /** In cells and in units of the screen. */
  range_ge: number;
  range: number;
  skill: number;

  /** Its piece is being dragged: the cell does not step. */
  moving: boolean;
  /** Steps left of the merge animation, during which the cell stands still. */
  merging: number;

  target: Monster | undefined;
  /** Degrees the turret is turned from upright, counter-clockwise. */
  aim: number;
  /** Steps without a target. */
  holdTime: number;

  /** What the guns keep of this cell for themselves; typed in their files. */
  gun: unknown;
}

export type ShotKind = 'bullet' | 'lightning' | 'laser' | 'orb';

/** Something that flies; pooled, so nobody keeps one beyond the step. */
export interface Shot {
  readonly kind: ShotKind;
  x: number;
  y: number;
  /** Degrees, counter-clockwise from the right. */
  angle: number;
  /** Cannon id of a bullet, orb kind of an orb. */
  look: number;
  /** Length of a lightning bolt or laser on the screen. */
  length: number;
  opacity: number;
  scale: number;
  /** Spent: the hit animation plays or it fades out. */
  die: boolean;
  /** Spent on a monster: the hit animation plays. */
  struck: boolean;
  /** Steps since it was launched, or since it was spent. */
  time: number;
}

/** Buffs of the gods and demons that stand on the field. */
export interface GodBuffs {
  /** 1 while cannon 134 (234) stands. */
  cannon: 0 | 1;
  magic: 0 | 1;
  cannonTf: number;
  magicTf: number;
  /** Given to every monster while cannon 135 stands. */
  poision: Effect | undefined;
  xjPossion: Effect | undefined;
  bjPoision: number;
  /** Monsters already stunned by skills 15 and 20 in this wave. */
  yunListForSkill15: Monster[];
  yunListForSkill20: Monster[];
}

export interface Field {
  layout: MapGround;
  mapIndex: number;
  scale: number;
  /** A cell on the screen: 124 x scale. */
  cellSize: number;
  /** By column, then by row. */
  cells: MapCell[][];
  /** Row by row from the top, each from the left. */
  list: MapCell[];
  roads: RoadRecord | undefined;
  /** Way-points and lengths of roads 1 to 3, at index 0 to 2. */
  roadPos: { x: number; y: number }[][];
  roadLong: number[];
  /** Sum of the stars of the poisoning or slowing cannons; cached for 300 steps. */
  getStarNumById(key: 'poison' | 'slow'): number;
  /** The strongest base damage of its cannons. */
  getHighestDamage(): BigNum;
}

/** Fun Challenge, trial tower and demon king, by the names of their records. */
export type FightKind = 'challenge' | 'slt' | 'mowang';

/** Where a special fight takes place. */
export interface FightMap {
  kind: FightKind;
  layout: MapGround;
  roads: RoadRecord;
  /** Who stands there. Those who can't are taken out of the list. */
  pieces: MapRecord[];
}

/** A monster of a fixed wave: look, hit points, and cells a second. */
export interface FixedMonster {
  t: string;
  h: number;
  s: number;
}

/** What a trial's monsters are good at; shares from 0 to 1. */
export interface Traits {
  /** Dodged hits. */
  duobi?: number;
  /** What hits of light and of shadow cannons lose. */
  mianyi_guang?: number;
  mianyi_an?: number;
  /** What stuns, paralyses, freezes and slows lose. */
  rengxing?: number;
  /** Hit points regained every 600 steps. */
  huifu?: number;
  /** Criticals that become normal hits. */
  fangbao?: number;
}

export interface TrialStage extends Traits {
  /** Look of all its monsters. */
  spName: string;
  /** The stage whose monsters are as tough, and how many come before the boss. */
  nandu: number;
  monsterNum: number;
  /** Seconds until the fight is lost. */
  timeLimit: number;
}

export interface TrialWave {
  stage: TrialStage;
  /** Each earlier loss strengthens all hits by a tenth. */
  losses?: number;
  /** What earlier fights have left of the demon king. */
  bossHp?: BigNum;
}

/** Who comes in a special fight: a list in its order, or the wave of a trial's stage. */
export type FightWave = { monsters: readonly FixedMonster[] } | TrialWave;

/** A loss tells of the monster that ended it: what it had left, and what it had suffered. */
export type FightResult = { won: true } | { won: false; hp: BigNum; damage: BigNum };

/** A special fight, from the opening of its map to the way home. */
export interface Fight {
  readonly kind: FightKind;
  /** Cannons count by their levels; no bonus from outside helps. */
  readonly levelsOnly: boolean;
  /** The pet comes along, with all that it lends and wears. */
  readonly pet: boolean;
  /** Its wave is on the field. Before and after that the map waits. */
  running: boolean;
  /** Steps since it began, and after how many it is lost. */
  time: number;
  limit: number;
  traits: Traits;
  losses: number;
}

/** The pet's bullet as it meets its target; the pet's skill may change all of it. */
export interface PetHit {
  damage: BigNum;
  colour: Colour | undefined;
  crit: boolean;
  /** Not meant for bosses. */
  instantKill: boolean;
  /** Everyone else whose body is so near takes the damage too, each with a crit decision of its own. */
  burst(reach: number): void;
}

export interface PetShot {
  /** Id of the cannon whose shots look the same. */
  look?: number;
  x: number;
  y: number;
  target: Monster;
  damage: BigNum;
  critRate: number;
  critical: number;
  /** Runs when the bullet meets its target. */
  meet?(hit: PetHit, monster: Monster): void;
}

/** Fights along without standing on a cell. Its hits are its own: it is their source. */
export interface BattlePet extends HitSource {
  /** Whether it takes part at the moment; kept by the battle. It neither steps nor shows while it doesn't. */
  joins: boolean;
  /** One battle step, before those of the cannons. It draws its chance from the battle. */
  step(battle: Battle): void;
  /** A new wave begins. */
  newStageTurn(battle: Battle): void;
}

/** What the battle reads of the game around it. Read anew each time, never kept. */
export interface BattleEnv {
  /** Stage counted from 0. */
  readonly stage: number;
  /** Extra passes a frame: 0, 1 or 2. */
  readonly doubleSpeed: number;
  readonly doubleDamage: boolean;
  /** Set bonus of the pet equipment, 0 to 9. */
  readonly tzSkill: number;
  readonly hardMode: boolean;
  /** A channel whose monsters are tougher from stage 16 on. */
  readonly hardChannel: boolean;
  /** Monsters stand still: the first game's tutorial, formation editing, the crystals' window. */
  readonly held: boolean;
  /** The formation is being edited: no orbs. */
  readonly editing: boolean;
  readonly pet: PetRecord | undefined;
  /** Tower cuts of hit points. */
  readonly bossHpCut: number;
  readonly monsterHpCut: number;
  getAttrById(id: number): CannonRow | undefined;
  /** Research level, -1 without an entry. */
  getResearchLvById(type: number, level: number): number;
  /** Percent that the leaps up to a growth level add. */
  getPaoLvDamage(level: number): number;
  readonly buffs: CannonBuffs;
}

/** Everything from outside the field that makes a cannon of one type stronger. */
export interface TypeBuffs {
  towerCrit: number;
  towerDamage: number;
  towerSpeed: number;
  runeCrit: number;
  runeDamage: number;
  runeCritRate: number;
  /** Seconds. */
  runeInterval: number;
  /** Percent. */
  researchDamage: number;
  medalDamage: number;
  challengeDamage: number;
}

export interface CannonBuffs {
  light: TypeBuffs;
  shadow: TypeBuffs;
  /** Achievements, daily quests and VIP, multiplied together. */
  factor: number;
}

/** What the battle tells; called while it steps, so a listener keeps it short. */
export interface BattleEvents {
  sound(name: string): void;
  /** A damage number; `share` is its part of the monster's full hit points. */
  number(monster: Monster, damage: BigNum, colour: Colour, crit: boolean, share: number): void;
  dodged(monster: Monster): void;
  /** A hit that shakes the monster; `force` from 0.2 to 1. */
  hurt(monster: Monster, force: number): void;
  fired(cell: MapCell): void;
  killed(monster: Monster, source: HitSource | undefined): void;
  /** A portal starts to turn for its next monster. */
  portal(road: 1 | 2 | 3): void;
  banner(text: string, boss: boolean): void;
  /** The first monster of a wave reached the end: the defeat flash. */
  escaped(): void;
  /** The escape has ended and the field is empty: the stage's wave is lost. */
  lost(): void;
  /** Every monster of the stage's wave is dead. */
  cleared(): void;
  /** A special fight is over; its map stays open. */
  ended(result: FightResult): void;
  merged(cell: MapCell): void;
}

/** Where a road's monsters come from. */
export interface Portal {
  /** The monster on its way, if any, and the steps until it appears. */
  entry: WaveEntry | undefined;
  wait: number;
}

export interface Wave {
  monsterList: WaveEntry[];
  listIndex: number;
  /** Every monster of the list has been sent, or the rest was dropped. */
  allAdd: boolean;
  /** Steps of the wave; set back at each release. */
  time: number;
  /** Steps before the first release, with the banner halfway; a boss adds `bossTime`. */
  readonly headTime: number;
  bossTime: number;
  /** Steps until the next release. */
  addTime: number;
  monsterCount: number;
  /** Living monsters first, the nearest to the end in front. */
  readonly monstersJs: Monster[];
  focusMonster: Monster | undefined;
  /** By road. */
  readonly portals: readonly Portal[];
  /** Ticks until the escaping monsters are gone; 0 when none escape. */
  escapeTime: number;
  /** Ticks left of the defeat flash. */
  flashTime: number;
  /** Its end has been told: cleared or lost. */
  over: boolean;
  lastSerial: number;
}

/** Everything that flies. */
export interface Shots {
  /** In order of launching. */
  readonly list: readonly Shot[];
  step(): void;
  clear(): void;
  /** Shots aimed at a monster that just died fade out. */
  dropTarget(monster: Monster): void;
}

export interface Battle {
  readonly env: BattleEnv;
  readonly say: BattleEvents;
  /** Another one after each change of the map. */
  field: Field;
  readonly wave: Wave;
  readonly shots: Shots;
  readonly gods: GodBuffs;
  /** The special fight whose map is open instead of the player's own. */
  fight: Fight | undefined;
  pet: BattlePet | undefined;
  /** Stacks of great poison that a monster can carry; a placed cannon 217 raises it for good. */
  greatPoisonLimit: number;
  /** Steps since the battle was made. */
  readonly time: number;
  /** The defeat flash runs: monsters stand still. */
  readonly gameOver: boolean;
  /** Uniform in [0, 1), from the battle's seeded stream. */
  random(): number;
  /** Sends off a bullet of the pet. */
  petFires(shot: PetShot): void;
  /** One battle step: pet, cells, monsters, shots, order. */
  step(): void;
  /** Once a tick, whatever the game speed: escapes and the defeat flash. */
  tick(): void;
}
