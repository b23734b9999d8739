import type { CannonRow } from '../../contracts/services.ts';
import type { BigNum, Cell, MapRecord, PetRecord, PieceDetail, RoadRecord } from '../../core/records.ts';

/**
 * Types shared by the modules of the battle. The battle consists of plain objects: it runs without a screen, takes its
 * random numbers from its own seeded generator and reports what happens through `BattleEvents`.
 *
 * Positions are relative to the centre of the field, in design units as seen on the screen (the field's scale is
 * already applied): x to the right, y up. Times are in battle steps; 60 steps are one second of game time.
 */

/** Grid, starts, end and stones of a battlefield. The map of a special fight has only these fields. */
export interface MapGround {
  row: number;
  col: number;
  /** Number of roads; absent if there is only one. */
  roads?: 2 | 3;
  start1: Cell;
  start2?: Cell;
  start3?: Cell;
  end: Cell;
  stoneList: Cell[];
  stoneType: number[];
}

/** A map of the player's own field, with its default roads and the recommended cells for cannons. */
export interface MapLayout extends MapGround {
  initialPath: RoadRecord;
  initialBoxs: (Cell & { type: 1 | 2 })[];
}

export type TileKind = 'none' | 'road' | 'start' | 'end' | 'stone';

/** A colour as 0xRRGGBB. */
export type Colour = number;

/** Cause of a hit: 0 light, 1 shadow, 2 lightning, 99 pet, 100 its periodic strike; undefined: damage over time. */
export type HitKind = 0 | 1 | 2 | 99 | 100 | undefined;

/** The attacker that a hit is credited to: the cell of a cannon, or the pet. */
export interface HitSource {
  isPao?: boolean;
  type?: number;
  lv?: number;
  star?: number;
  skill?: number;
  /** Talent of a god or demon. Each hit also takes this percentage of the monster's remaining hit points. */
  talent?: number;
  damage?: BigNum;
  critRate?: number;
  /** Damage factor of a critical hit. */
  critical?: number;
  /** Accuracy: chance to hit a monster that would otherwise dodge. */
  mingzhong?: number;
  /** Penetration: subtracted from the damage immunity of a trial's monsters. */
  chuantou?: number;
  /** Chance that a hit of the pet also takes a quarter of the monster's remaining hit points. */
  weakSpot?: number;
  /** Called for each monster that this source kills. */
  killed?(monster: Monster): void;
}

export type EffectKind =
  | 'poison'
  | 'fieldPoison'
  | 'greatPoison'
  | 'petGreatPoison'
  | 'slow'
  /** The monster can't move, as with `paralysis`. */
  | 'stun'
  | 'paralysis'
  | 'freeze'
  | 'burn'
  /** Flames without an effect of their own. */
  | 'fire'
  /** The monster takes 100 times the damage. */
  | 'targetMark'
  /** Breath of cannon 231, which becomes stronger when the monster dies. */
  | 'breath'
  /** Explosion of pet 4: collects damage first, then deals it to the monsters around. */
  | 'explosion'
  /** Claw mark of the pet equipment; lasts until the monster dies. */
  | 'clawMark';

/** A status effect to apply. The monster makes its own copy, so the same object can be used many times. */
export interface Effect {
  type: EffectKind;
  /** Duration in steps. */
  time?: number;
  /** Damage per second. */
  damage?: BigNum;
  source?: HitSource;
  /** Share of the speed that a slow takes. */
  slow?: number;
  /** What causes a slow. Slows with different ids multiply; one with the same id renews the old one. */
  id?: number;
  /** For the explosion of pet 4: share of the collected damage, and the radius on the screen. */
  per?: number;
  range?: number;
}

/** 0 normal, 1 fast, 2 boss, 3 one of a pair of bosses. */
export type MonsterType = 0 | 1 | 2 | 3;

export interface WaveEntry {
  hp: BigNum;
  /** In cells per second. */
  speed: number;
  type: MonsterType;
  roadIndex: 1 | 2 | 3;
  /** Picture key ("00" to "61", "boss0" to "boss2"); only set in special fights. */
  look?: string;
}

export interface Monster {
  readonly serial: number;
  readonly type: MonsterType;
  readonly isBoss: boolean;
  /** Picture key: group of maps and monster type as two digits, or "boss0" to "boss2". */
  readonly look: string;
  x: number;
  y: number;
  /** 1 faces right, -1 faces left. */
  facing: 1 | -1;
  hp: BigNum;
  fullHp: BigNum;
  /** Remaining share of the full hit points, from 0 to 1. */
  hpPer: number;
  speed: number;
  /** Speed without slows. */
  baseSpeed: number;
  /** Distance left to the end of the road. */
  roadLong: number;
  /** Radius of its body. Range checks add it to the range. */
  volume: number;
  /** True from its death on, also during the death animation. */
  die: boolean;
  /** True while the wave escapes because a monster reached the end: it stands still here and takes no hits. */
  win: boolean;
  /** True once it has reached the end of its road. */
  readonly arrived: boolean;
  /** Steps since it appeared or, once it is dead, since its death. Used by the animations. */
  time: number;
  /** Steps until the health bar disappears. */
  hpTime: number;
  /** The player has tapped this monster, so all cannons in range aim at it. */
  focused: boolean;
  /** Its status effects as a bit mask, see `effectBits` in data/marks.ts. */
  readonly marks: number;
  /** Share of the full hit points that it regenerates every 600 steps. */
  regeneration: number;

  /** Applies a hit: it may be dodged, and buffs may change the damage. A `silent` hit plays no sound. */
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
  /** Returns whether it has this status effect. A dead monster has none. */
  hasBuff(kind: EffectKind): boolean;
  hasAnyBuff(): boolean;
  /** Returns whether it is stunned or frozen. */
  isStunnedOrFrozen(): boolean;
  /** Recalculates the hit points after the reduction by towers has changed. */
  refreshHp(): void;
  step(): void;
  /** Takes it off the field without counting it as killed. */
  remove(): void;
}

/** One cell of the battlefield and the cannon or tower on it. */
export interface MapCell extends HitSource {
  readonly x: number;
  readonly y: number;
  /** Position of the cell's centre. */
  readonly px: number;
  readonly py: number;

  tile: TileKind;
  /** True for the starts, the end and stones, where no piece can be placed. */
  cantSet: boolean;
  isRoad: boolean;
  stoneType: number;

  /** 1 light cannon, 2 shadow cannon, 3 tower, -1 empty. */
  type: -1 | 1 | 2 | 3;
  lv: number;
  /** 100 * `type` + `lv` for a cannon, otherwise 0. */
  id: number;
  d: PieceDetail | undefined;
  star: number;
  /** Whether a cannon stands here. */
  isPao: boolean;
  /** Whether a tower stands here. */
  isTalou: boolean;

  damage: BigNum | undefined;
  /** Damage before skills change it during the wave. */
  baseDamage: BigNum | undefined;
  interval: number;
  critRate: number;
  critical: number;
  /** Range in cells; `range` is the same in screen units. */
  range_ge: number;
  range: number;
  skill: number;

  /** The piece is being dragged: the cannon neither aims nor shoots. */
  moving: boolean;
  /** Remaining steps of the merge animation, during which the cannon does nothing. */
  merging: number;

  target: Monster | undefined;
  /** Rotation of the turret in degrees, counter-clockwise; 0 points up. */
  aim: number;
  /** Steps since the cannon last had a target. */
  holdTime: number;

  /** State of the cannon, a `Gun` (gun.ts); undefined without a cannon. */
  gun: unknown;
}

export type ShotKind = 'bullet' | 'lightning' | 'laser' | 'orb';

/** Anything that flies. Shots are pooled: don't keep a reference to one beyond the current step. */
export interface Shot {
  readonly kind: ShotKind;
  x: number;
  y: number;
  /** Direction in degrees, counter-clockwise; 0 points right. */
  angle: number;
  /** Selects the picture: the cannon's id, or the kind of an orb. */
  look: number;
  /** Length of a lightning bolt or laser on the screen. */
  length: number;
  opacity: number;
  scale: number;
  /** It does no more damage: it plays its hit animation or fades out. */
  die: boolean;
  /** It has hit a monster and plays its hit animation. */
  struck: boolean;
  /** Steps since its launch or, once `die` is set, since then. */
  time: number;
}

/** Buffs from the god and demon cannons on the field. */
export interface GodBuffs {
  /** 1 while cannon 134 is on the field and strengthens all light cannons. */
  light: 0 | 1;
  /** 1 while cannon 234 is on the field and strengthens all shadow cannons. */
  shadow: 0 | 1;
  /** Factors for the talents of gods and of demons. */
  lightTalent: number;
  shadowTalent: number;
  /** Poison that every monster gets while cannon 135 is on the field. */
  poison: Effect | undefined;
  /** Slow that every monster gets as well if cannon 135 has more than 5 stars. */
  slow: Effect | undefined;
  /** Factor for poison damage to monsters with a target mark, raised by cannon 233. */
  markedPoison: number;
  /** Monsters that skills 15 and 20 have already stopped in this wave. Each skill stops a monster only once. */
  stoppedBySkill15: Monster[];
  stoppedBySkill20: Monster[];
}

export interface Field {
  layout: MapGround;
  mapIndex: number;
  scale: number;
  /** Size of a cell on the screen: 124 * `scale`. */
  cellSize: number;
  /** Indexed by column, then by row: `cells[x][y]`. */
  cells: MapCell[][];
  /** The same cells, row by row from the top left. */
  list: MapCell[];
  roads: RoadRecord | undefined;
  /** Waypoints and lengths of the roads; road 1 is at index 0. */
  roadPos: { x: number; y: number }[][];
  roadLong: number[];
  /** Returns the total stars of the poisoning or the slowing cannons on the field. Cached for 300 steps. */
  getStarNumById(key: 'poison' | 'slow'): number;
  /** Returns the highest base damage of the cannons on the field. */
  getHighestDamage(): BigNum;
}

/** `challenge` is the Fun Challenge, `slt` the trial tower, `mowang` the demon king. */
export type FightKind = 'challenge' | 'slt' | 'mowang';

/** The map of a special fight. */
export interface FightMap {
  kind: FightKind;
  layout: MapGround;
  roads: RoadRecord;
  /** Pieces on the map. When the map opens, pieces on roads and obstacles are removed from this list. */
  pieces: MapRecord[];
}

/** A monster of a fixed wave: picture key, hit points, and speed in cells per second. */
export interface FixedMonster {
  t: string;
  h: number;
  s: number;
}

/** Special defences of a trial's monsters; all values are shares from 0 to 1. */
export interface Traits {
  /** Chance to dodge a hit. */
  dodge?: number;
  /** Share of the damage that light and shadow cannons lose. */
  lightResistance?: number;
  shadowResistance?: number;
  /** Reduces the duration of stuns, paralysis and freezes, and the strength of slows. */
  toughness?: number;
  /** Share of the full hit points regenerated every 600 steps. */
  regeneration?: number;
  /** Chance that a critical hit becomes a normal one. */
  critResistance?: number;
}

export interface TrialStage extends Traits {
  /** Picture key of all its monsters. */
  look: string;
  /** Regular stage whose monsters have the same hit points. */
  difficulty: number;
  /** Number of monsters before the boss. */
  monsterNum: number;
  /** Time limit in seconds. */
  timeLimit: number;
}

export interface TrialWave {
  stage: TrialStage;
  /** Number of earlier losses. Each one adds 10% to the damage of all hits. */
  losses?: number;
  /** Hit points that the demon king has left from earlier fights. */
  bossHp?: BigNum;
}

/** The wave of a special fight: a fixed list of monsters, or the wave of a trial stage. */
export type FightWave = { monsters: readonly FixedMonster[] } | TrialWave;

/** Result of a wave. A loss has the remaining hit points of the decisive monster and the damage that it took. */
export type FightResult = { won: true } | { won: false; hp: BigNum; damage: BigNum };

/** A special fight, from the opening of its map until the player's own field returns. */
export interface Fight {
  readonly kind: FightKind;
  /** The damage of a cannon depends only on its level; stars, upgrades and bonuses don't count. */
  readonly levelsOnly: boolean;
  /** The pet takes part, and its bonuses and equipment count. */
  readonly pet: boolean;
  /** True while the wave is on the field. */
  running: boolean;
  /** Steps since the wave started. */
  time: number;
  /** Steps after which the fight is lost. */
  limit: number;
  traits: Traits;
  losses: number;
}

/** A hit of the pet's bullet. The pet's skill may change its fields before the damage is dealt. */
export interface PetHit {
  damage: BigNum;
  colour: Colour | undefined;
  crit: boolean;
  /** Kills the monster whatever its hit points. Must not be set for bosses. */
  instantKill: boolean;
  /** Also damages all other monsters within `reach`, each with its own chance of a critical hit. */
  burst(reach: number): void;
}

export interface PetShot {
  /** Id of the cannon whose bullet picture is used; that of cannon 101 by default. */
  look?: number;
  x: number;
  y: number;
  target: Monster;
  damage: BigNum;
  critRate: number;
  critical: number;
  /** Called when the bullet reaches its target, before the damage is dealt. */
  onHit?(hit: PetHit, monster: Monster): void;
}

/** The player's pet, which fights without standing on a cell. It is the source of its own hits. */
export interface BattlePet extends HitSource {
  /** Whether it takes part at the moment; set by the battle. While false, the pet neither steps nor is shown. */
  isFighting: boolean;
  /** Runs one battle step, before the cannons. Random numbers have to come from `battle.random`. */
  step(battle: Battle): void;
  /** Called when a new wave begins. */
  newStageTurn(battle: Battle): void;
}

/** The state of the game outside the battle. It changes at any time, so don't cache it. */
export interface BattleEnv {
  /** Current stage, counted from 0. */
  readonly stage: number;
  /** Extra battle steps per tick from the speed boost: 0, 1 or 2. */
  readonly doubleSpeed: number;
  readonly doubleDamage: boolean;
  /** Active set bonus of the pet equipment, see `SET` in data/itemIds.ts; 0 for none. */
  readonly tzSkill: number;
  readonly hardMode: boolean;
  /** True on channels whose monsters are tougher from stage 16 on. */
  readonly hardChannel: boolean;
  /** Monsters stand still: during a lesson, in the formation editor, and while the crystal window is open. */
  readonly wavePaused: boolean;
  /** The formation editor is open; cannons have no orbs there. */
  readonly editing: boolean;
  readonly pet: PetRecord | undefined;
  /** Shares of the hit points that towers take from bosses and from other monsters. */
  readonly bossHpCut: number;
  readonly monsterHpCut: number;
  getAttrById(id: number): CannonRow | undefined;
  /** Returns the research level of a cannon, or -1 without an entry. */
  getResearchLvById(type: number, level: number): number;
  /** Returns the damage bonus for the growth milestones up to this level, in percent. */
  getPaoLvDamage(level: number): number;
  readonly buffs: CannonBuffs;
}

/** Bonuses for all cannons of one type: from towers, runes, research, medals and the Fun Challenge. */
export interface TypeBuffs {
  towerCrit: number;
  towerDamage: number;
  towerSpeed: number;
  runeCrit: number;
  runeDamage: number;
  runeCritRate: number;
  /** Reduction of the firing interval, in seconds. */
  runeInterval: number;
  /** In percent, like `medalDamage`. The other bonuses are shares. */
  researchDamage: number;
  medalDamage: number;
  challengeDamage: number;
}

export interface CannonBuffs {
  light: TypeBuffs;
  shadow: TypeBuffs;
  /** Damage factor from achievements, daily quests and VIP level, multiplied together. */
  factor: number;
}

/** Callbacks of the battle. They are called in the middle of a step, so they have to return quickly. */
export interface BattleEvents {
  sound(name: string): void;
  /** A monster took damage. `share` is the damage as a part of its full hit points. */
  damaged(monster: Monster, damage: BigNum, colour: Colour, crit: boolean, share: number): void;
  dodged(monster: Monster): void;
  /** A hit was strong enough to shake the monster. `force` is from 0.2 to 1. */
  shaken(monster: Monster, force: number): void;
  fired(cell: MapCell): void;
  killed(monster: Monster, source: HitSource | undefined): void;
  /** The portal of a road opens for its next monster. */
  portal(road: 1 | 2 | 3): void;
  banner(text: string, boss: boolean): void;
  /** A monster reached the end of its road: the wave escapes and the defeat flash starts. */
  escaped(): void;
  /** The escaping monsters have left the field: the stage's wave is lost. */
  lost(): void;
  /** Every monster of the stage's wave is dead. */
  cleared(): void;
  /** A special fight has ended. Its map stays open. */
  ended(result: FightResult): void;
}

/** The portal at the start of a road, where its monsters appear. */
export interface Portal {
  /** The monster that comes next, if any. */
  entry: WaveEntry | undefined;
  /** Steps until it appears. */
  wait: number;
}

export interface Wave {
  monsterList: WaveEntry[];
  listIndex: number;
  /** No more monsters will come: all were released, or the rest was dropped. */
  allAdd: boolean;
  /** Clock of the wave in steps; reset at each release. */
  time: number;
  /** Steps before the first release; the banner appears halfway through. `bossTime` is added to it. */
  readonly headTime: number;
  bossTime: number;
  /** Steps from one release to the next. */
  addTime: number;
  monsterCount: number;
  /** Living monsters come first, sorted by their distance to the end of the road. */
  readonly monstersJs: Monster[];
  /** The monster that the player has tapped. */
  focusMonster: Monster | undefined;
  /** One per road. */
  readonly portals: readonly Portal[];
  /** Ticks until the escaping monsters are gone; 0 while none escape. */
  escapeTime: number;
  /** Remaining ticks of the defeat flash. */
  flashTime: number;
  /** The wave was won or lost, and this has been reported. */
  over: boolean;
  lastSerial: number;
}

/** Everything that flies. */
export interface Shots {
  /** In the order of their launch. */
  readonly list: readonly Shot[];
  step(): void;
  clear(): void;
  /** Fades out all shots that are aimed at this monster. */
  fadeShotsAt(monster: Monster): void;
}

export interface Battle {
  readonly env: BattleEnv;
  readonly events: BattleEvents;
  /** Replaced by a new object whenever the map changes. */
  field: Field;
  readonly wave: Wave;
  readonly shots: Shots;
  readonly gods: GodBuffs;
  /** The special fight whose map is open instead of the player's own. */
  fight: Fight | undefined;
  pet: BattlePet | undefined;
  /** Maximum number of `greatPoison` stacks on a monster. Placing a cannon 217 raises it permanently. */
  greatPoisonLimit: number;
  /** Steps since the battle was created. */
  readonly time: number;
  /** The defeat flash is running: monsters stand still. */
  readonly gameOver: boolean;
  /** Returns a random number in [0, 1) from the battle's seeded generator. */
  random(): number;
  /** Fires a bullet of the pet. */
  firePetBullet(shot: PetShot): void;
  /** Runs one battle step. */
  step(): void;
  /** Advances escapes and the defeat flash. Called once per tick, whatever the game speed. */
  tick(): void;
}
