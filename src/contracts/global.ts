import type { B64Num } from '../core/encoding.ts';
import type {
  AchievementKey,
  Bag,
  BagEntry,
  BigNum,
  PetEquip,
  StoneData,
} from '../core/records.ts';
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

export type Rgb = readonly [red: number, green: number, blue: number];

/** Tuning values and switches that change while the game runs. */
export interface GlobalState {
  payGame: boolean;
  test: boolean;
  cantPay: boolean;
  gameVesion: string;
  netSaveDisTime: number;
  widthOffset: number;
  topDis: number;
  isMonday: boolean;
  rainbowExpMax: number;
  rainBowTime: number;
  toBeHoldTime: number;
  composeFullNum: number;
  initialMaxComposeNum: number;
  initialAddBoxMaxNum: number;
  addBoxMaxNum: number;
  oAddBoxDisCd: number;
  addBoxDisCd: number;
  offLineMaxHour: number;
  talouMaxCount: number;
  talouMaxLv: number;
  oUfoTime: number;
  ufoTime: number;
  equipBaseNum: number;
  equipNum: number;
  zhanbulimit: number;
  tenPaoMaxTimes: number;
  xiPaoMaxTimes: number;
  damageHideBasePer: number;
  vipBuff: number;
  zhanLingLvUpNeed: number;
  youliMaxTime: number;
  youliLessTime: number;
  youliCost: number;
  /** Set bonus of the worn pet equipment, 0 to 9. */
  tzSkill: number;
  /** Time of the clock's last reading, in ms. */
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
    petBossDamage?: number;
    petBingDamage?: number;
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

  /** Set by the rooms named in the comments; absent counts as off. */
  dieTipClosed?: boolean;
  gameConfig?: { hdb?: number; sdtg?: unknown; [name: string]: unknown };
  /** A channel with rules of its own. */
  gamexiao7?: boolean;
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
  yk0?: boolean;
  yk1?: boolean;
  gotoPay?: boolean;
  petXuanwuHit?: () => number;
}

export interface GlobalTables {
  readonly questNeedNum: Readonly<Record<string, { need: number; num: B64Num; type: number; desc: string }>>;
  readonly shareNeedNum: Readonly<
    Record<string, { need: number; star?: number; type?: number; num?: number; n?: B64Num; desc: string }>
  >;
  readonly zhanlingQuest: Readonly<Record<string, { name: string; need: number }>>;
  readonly zhanlingDuihuanConfig: Readonly<
    Record<string, { name: string; need: number; limite: number; gift?: number[]; num: number | number[]; per?: number[] }>
  >;
  /** Shown stages, that is best stage + 1. */
  readonly unlockStageList: readonly number[];
  readonly pauseStageList: readonly number[];
  readonly stoneUnLockNum: readonly (readonly number[])[];
  readonly mapBgColor: readonly Rgb[];
  readonly stageTopColor: readonly Rgb[];
  readonly talouName: readonly string[];
  readonly talouColor: readonly Rgb[];
  readonly talouColor2: readonly string[];
  readonly talouSkillConfig: readonly (readonly [readonly [number, number], readonly [number, number], string])[];
}

export interface GlobalHelpers {
  showAct(node: Node, onDone?: () => void): void;
  hideAct(node: Node, onDone?: () => void): void;
  /** True while the connection is lost, after a tip and a sound. */
  checkConnect(noSound?: boolean, noTip?: boolean): boolean;
  checkConnectResponse(onOk?: () => void, onFail?: () => void): void;
  getGt(answer: (now: number) => void): void;
  getLastTime(seconds: number): { d: number; h: number; m: number; s: number };
  changeTime(seconds: number): { h: number; m: number; s: number };
  getLastTimeStr(seconds: number): string;
  /** To two decimals, halves upward. */
  pvpXZ2(value: number): number;
  copyObj<T extends object>(object: T): T;
  copy<T extends object>(list: readonly T[]): T[];
  postMessage(command: number, ...values: unknown[]): void;
}

/** Currencies and counters: they change the records in place, the caller saves "userData". */
export interface GlobalEconomy {
  moneyChange(amount: BigNum | number, add?: boolean): void;
  diamondChange(delta: number, current?: number, reason?: string): void;
  gemChange(delta: number, current?: number, reason?: string): void;
  todayPayNumChange(yuan: number): void;
  vipActivityNumChange(yuan: number): void;
  todayChouChange(draws: number): void;
  /** Counts an action for its daily quest and all linked counters; saves "questData" unless told not to. */
  addQuestNum(key: string, amount?: number, noSave?: boolean): void;
  /** The gold unit of the current stage: prices and rewards are multiples of it. */
  getStoreMoneyBaseNum(force?: 1): BigNum;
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
  getTalouColor(value: number, range: readonly [number, number], hex?: boolean): Rgb | string;
  getPaoTypeIndex(type: number, level: number, id?: number): number;
  /** Index of the cell background. */
  getPaoBgSpf(type: number, star: number): number;
  getStarType(star: number): { type: number; num: number };
  checkSamePaoType(type1: number, level1: number, type2: number, level2: number): boolean;
}

export type BagKind = keyof Bag;

export interface GlobalBag {
  getBagItemById(kind: BagKind, id: number, grade?: string): BagEntry | { num: B64Num } | PetEquip[] | null;
  addBagItemById(
    kind: BagKind,
    id: number,
    count?: number,
    grade?: string | PetEquip | null,
    reason?: string,
  ): 0 | 1 | undefined;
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
  getEquipHuiShouMoney(pieces: number | readonly PetEquip[], isList?: boolean): void;
  refreshEquipBuff(): void;
  refreshEquipSkill(): void;
}

export interface GlobalCalendar {
  checkCondition(condition: Record<string, unknown>): boolean;
  checkActivityOn(conditions: Record<string, unknown>[] | undefined): boolean;
  checkYueka(): void;
  yuekaLastTime(card: 0 | 1): 0 | { d: number; h: number; m: number; s: number };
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

