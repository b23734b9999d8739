import type { AchievementKey, Bag, BagEntry, BigNum, PetEquip, StoneData } from '../core/records.ts';
import type { Node } from '../engine/node.ts';

/** Damage and timing bonuses from runes; seconds where a time is meant. */
export interface StoneBuff {
  cannonCritical: number;
  magicCritical: number;
  cannonDamage: number;
  magicDamage: number;
  cannonInterval: number;
  magicInterval: number;
  cannonCritRate: number;
  magicCritRate: number;
  searchDiamond: number;
  searchGold: number;
  searchCrystal: number;
  offLineMoney: number;
  goldDrop: number;
  rainbowTime: number;
  composeTime: number;
  enlistTime: number;
  ufoTime: number;
}

/** What the technologies add; damage and chances in percent. */
export interface ResearchBuff {
  autoComposeTime: number;
  composeNum: number;
  addNum: number;
  addResumeSpeed: number;
  addLv2: number;
  addLv3: number;
  addLv4: number;
  addLv5: number;
  cannonDamage: number;
  magicDamage: number;
  equipMaxNum: number;
}

/** Shares by which towers help the cannons and cut hit points. */
export interface TowerBuff {
  bossHp: number;
  guaiHp: number;
  cannonGs: number;
  magicGs: number;
  cannonDa: number;
  magicDa: number;
  cannonBj: number;
  magicBj: number;
}

export interface Crystal {
  id: number;
  lv: number;
}

export interface CrystalSet {
  type: number;
  lv1: number;
  lv2: number;
  buff1: number;
  buff2: number;
  buff3: number;
}

/** A colour as 0xRRGGBB. */
export type Colour = number;

/** Days, hours, minutes and seconds. */
export interface TimeLeft {
  d: number;
  h: number;
  m: number;
  s: number;
}

/** Everything that a daily quest, an achievement, the battle pass or an event counts. */
export type CountedAction =
  | 'addBoxNum'
  | 'buyMoney'
  | 'changPao'
  | 'composeNum'
  | 'composeStarPao'
  | 'costDiamond'
  | 'costGem'
  | 'doubleDamage'
  | 'fastAdd'
  | 'killNum'
  | 'lookAdNum'
  | 'lvUpPao'
  | 'onLine'
  | 'pvpPlay'
  | 'rainbow'
  | 'rankGetMoneyNum'
  | 'sign'
  | 'stageUpNum'
  | 'ufo';

/** Who is offered an event. An entry that lacks a field applies to everybody. */
export interface ActivityCondition {
  id?: number;
  name?: string;
  /** ">=", "<=", "=" or "!=". */
  condition?: string;
  count?: number | string;
  /** "and" where absent. */
  mergetCondition?: string;
}

/** Tuning values and switches that change while the game runs. */
export interface GlobalState {
  /** Goods and VIP levels are sold, instead of rewarded videos. */
  payGame: boolean;
  test: boolean;
  cantPay: boolean;
  gameVesion: string;

  /** Seconds between two calls of the hook for saving elsewhere. */
  netSaveDisTime: number;
  /** Screen width less the design's, and the safe margin at its top, in design units. */
  widthOffset: number;
  topDis: number;
  /** Doubles diamond rewards. */
  isMonday: boolean;
  /** Points of a full rainbow gauge, one a second, and the seconds that rainbow time lasts. */
  rainbowExpMax: number;
  rainBowTime: number;
  /** Frames until a resting cannon plays its idle animation. */
  toBeHoldTime: number;
  /** Cells on a page of the merge board, and on the whole board without technology. */
  composeFullNum: number;
  initialMaxComposeNum: number;
  /** Building charges and the seconds each takes, without and with technology. */
  initialAddBoxMaxNum: number;
  addBoxMaxNum: number;
  oAddBoxDisCd: number;
  addBoxDisCd: number;
  offLineMaxHour: number;
  /** Towers on the field, and grades of a tower. */
  talouMaxCount: number;
  talouMaxLv: number;
  /** Seconds between two UFOs, without and with runes. */
  oUfoTime: number;
  ufoTime: number;
  /** Room for pet equipment, without and with technology. */
  equipBaseNum: number;
  equipNum: number;
  /** A day's draws in the lucky house, ten-draws in the store and reforges. */
  zhanbulimit: number;
  tenPaoMaxTimes: number;
  xiPaoMaxTimes: number;
  /** Damage below this share of the monster's hit points can be hidden. */
  damageHideBasePer: number;
  vipBuff: number;
  /** Experience for a level of the battle pass. */
  zhanLingLvUpNeed: number;
  /** The pet's travels: longest and shortest in minutes, and what a minute costs. */
  youliMaxTime: number;
  youliLessTime: number;
  youliCost: number;
  /** Set bonus of the worn pet equipment, 0 to 9. */
  tzSkill: number;
  /** Time of the clock's last reading, in ms; 0 before the first. */
  lastGetTime: number;

  stoneBuff: StoneBuff;
  researchBuff: ResearchBuff;
  medalBuff: { cannonDamage: number; magicDamage: number };
  talouBuff: TowerBuff;
  tiaozhanBuff: { cannon: number; magic: number };
  euipBuff: {
    petInterval: number;
    petCritRate: number;
    petCritical: number;
    petBossDamage: number;
    petBingDamage: number;
  };
  achievementConfig: Record<AchievementKey, readonly (readonly [threshold: number, bonus: number])[]> & {
    buff: Record<AchievementKey, number>;
  };
  medalConfig: {
    cannonLv: number;
    magicLv: number;
    getLvUpNeed(step: number): number;
    getBuffPer(level: number): number;
  };
  rankData: {
    meRank: number;
    worldList: unknown[];
    meRankList: unknown[];
    pvp_worldList: unknown[];
    pvp_meRankList: unknown[];
    playerData: unknown[];
  };
  zhanli: Record<string, number>;

  /** Absent counts as off from here on. */
  dieTipClosed?: boolean;
  /** Set by a host that has lost its connection: spending waits. */
  lostConnect?: boolean;
  /** Days since the ranking activity began, once somebody has asked. */
  disDay?: number;
  gameConfig?: { hdb?: number; sdtg?: unknown; [name: string]: unknown };
  /** A channel with rules of its own. */
  gamexiao7?: boolean;
  /** A channel that pays half the gold. */
  xjygame?: boolean;
  ttShowAD?: boolean;
  HMGame?: boolean;
  pvpLock?: boolean;
  /** Fun Challenge: its map is shown, its fight runs, it waits for its start. */
  tiaozhaning?: boolean;
  tiaozhanStart?: boolean;
  tiaozhanWaiting?: boolean;
  sltWaiting?: boolean;
  /** A match against another player is on the screen. */
  pvp?: boolean;
  /** Month card and super month card run. */
  yk0?: boolean;
  yk1?: boolean;
  gotoPay?: boolean;
  petXuanwuHit?: () => number;
}

export interface GlobalTables {
  /** Reward kinds: 0 gold (x 10 gold units), 1 diamonds, 2 crystals, 3 bread, 4 fragments for matches. */
  readonly questNeedNum: Readonly<Record<string, { need: number; num: number; type: 0 | 1 | 2 | 3 | 4; desc: string }>>;
  /** Pays a star cannon with `star` stars, or `num` diamonds. */
  readonly shareNeedNum: Readonly<Record<string, { need: number; star?: number; num?: number; desc: string }>>;
  readonly zhanlingQuest: Readonly<Record<string, { name: string; need: number }>>;
  /** Each exchange draws one of the gifts by the cumulative chances `per`. */
  readonly zhanlingDuihuanConfig: Readonly<
    Record<
      string,
      {
        name: string;
        need: number;
        limite: number;
        gift: readonly number[];
        num: readonly number[];
        per: readonly number[];
      }
    >
  >;
  /** Shown stages, that is best stage + 1. */
  readonly unlockStageList: readonly number[];
  readonly pauseStageList: readonly number[];
  readonly stoneUnLockNum: readonly (readonly number[])[];
  readonly mapBgColor: readonly Colour[];
  readonly stageTopColor: readonly Colour[];
  readonly talouName: readonly string[];
  readonly talouColor: readonly Colour[];
  /** The same for rich texts. */
  readonly talouColor2: readonly string[];
  /** Ranges of a main and of a side skill, and the text. */
  readonly talouSkillConfig: readonly (readonly [
    main: readonly [number, number],
    side: readonly [number, number],
    desc: string,
  ])[];
}

export interface GlobalHelpers {
  showAct(node: Node, onDone?: () => void): void;
  hideAct(node: Node, onDone?: () => void): void;
  /** True while the connection is lost, after a tip and a sound: the caller stops. */
  checkConnect(noSound?: boolean, noTip?: boolean): boolean;
  /** Where a server would confirm a purchase; without one it is confirmed at once. */
  checkConnectResponse(onOk?: () => void, onFail?: () => void): void;
  getGt(answer: (now: number) => void): void;
  getLastTime(seconds: number): TimeLeft;
  /** Without days: the hours go on past 23. */
  changeTime(seconds: number): Omit<TimeLeft, 'd'>;
  getLastTimeStr(seconds: number): string;
  /** To two decimals, halves upward. */
  pvpXZ2(value: number): number;
  copyObj<T extends object>(object: T): T;
  copy<T extends object>(list: readonly T[]): T[];
  /** For a host that shows its own ranking of friends. */
  postMessage(command: number, ...values: unknown[]): void;
}

/** Currencies and counters. */
export interface GlobalEconomy {
  moneyChange(amount: BigNum | number, add?: boolean): void;
  diamondChange(delta: number, current?: number, reason?: string): void;
  gemChange(delta: number, current?: number, reason?: string): void;
  todayPayNumChange(yuan: number): void;
  vipActivityNumChange(yuan: number): void;
  todayChouChange(draws: number): void;
  /** Counts an action for its daily quest and all linked counters. */
  addQuestNum(key: CountedAction, amount?: number): void;
  /** The gold unit of the current stage: prices and rewards are multiples of it. */
  getStoreMoneyBaseNum(): BigNum;
  /** Gold for one kill in the running wave. */
  getKillMoney(): BigNum;
}

export interface GlobalCannons {
  GetMapIndex(stage: number): number;
  getStarPaoResult(type: 1 | 2): number;
  getChengPaoResult(type: 1 | 2, level?: number): number;
  paoLvStr(id: number, shown?: number): string;
  getTfConfig(noTalent: boolean, talent: number): { baoji: number; baoshang: number };
  getSuiPianNeed(grade: number): number;
  getStoneCost(level: number, id: number): number;
  getDiamondCost(level: number, id: number): number;
  getStoneListByType(type: number): StoneData['haveStone'];
  getZhanLi(id: number): number;
  getShenqiAttr(kind: number, level: number): number | undefined;
  getTalouColor(value: number, range: readonly [number, number]): Colour;
  getTalouColor(value: number, range: readonly [number, number], hex: true): string;
  /** Index of the badge: 0 light, 1 shadow, 2 god, 3 demon, 4 tower. */
  getPaoTypeIndex(type: number, level: number, id?: number): 0 | 1 | 2 | 3 | 4;
  /** Index of the cell background. */
  getPaoBgSpf(type: number, star: number): number;
  /** Which star picture a star count shows, and which digit on it. */
  getStarType(star: number): { type: number; num: number };
  checkSamePaoType(type1: number, level1: number, type2: number, level2: number): boolean;
}

export type BagKind = keyof Bag;

/** The bag: the id decides which list is meant. A reason is for readers of the code only. */
export interface GlobalBag {
  /** All pieces of that pet equipment. */
  getBagItemById(kind: 'equips', id: 4001 | 4002 | 4003): PetEquip[];
  getBagItemById(kind: BagKind, id: number, grade?: string): Pick<BagEntry, 'num'> | null;
  /** Pet equipment comes as its record, crystals and books with their grade. 0 without an id. */
  addBagItemById(kind: BagKind, id: number, count?: number, grade?: string | PetEquip | null, reason?: string): 0 | 1;
  /** 1 some are left, -1 that was the last, 0 there was none. Callers look first whether there are enough. */
  useBagItemById(kind: BagKind, id: number, count?: number, reason?: string, grade?: string): -1 | 0 | 1;
}

export interface GlobalEquipment {
  equipStrToList(text: string | undefined): Crystal[];
  getEquipSingleBuff(id: number, grade: number): number;
  getEquipBuffConfig(pieces: number, grade: number): number;
  getEquipTzBuff(crystals: readonly Crystal[]): CrystalSet;
  getEquipDesc(
    id: number,
    grade: number,
  ): { name: string; type: string; desc: string; buff2: string; buff3: string; buff4: string } | null;
  getPaoFQByStr(text: string | undefined): { id: number; lv: number } | null;
  createEquip(): PetEquip;
  getEquipType(rarity: number | string): 0 | 1 | 2;
  deleteEquip(piece: PetEquip): boolean;
  /** Pays the gold for one piece of that rarity or for a list of pieces; the caller removes them. */
  getEquipHuiShouMoney(pieces: PetEquip['n'] | readonly PetEquip[]): void;
  refreshEquipBuff(): void;
  refreshEquipSkill(): void;
}

export interface GlobalCalendar {
  checkCondition(condition: ActivityCondition): boolean;
  checkActivityOn(conditions: readonly ActivityCondition[] | undefined): boolean;
  checkYueka(): void;
  yuekaLastTime(card: 0 | 1): 0 | TimeLeft;
}

/** The shared utility singleton; each topic is a file of its own in core. */
export interface GlobalApi
  extends GlobalState,
    GlobalTables,
    GlobalHelpers,
    GlobalEconomy,
    GlobalCannons,
    GlobalBag,
    GlobalEquipment,
    GlobalCalendar {}
