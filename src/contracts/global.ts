import type { AchievementKey, Bag } from '../core/records.ts';
import type { GiftPack } from './store.ts';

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
  | 'chuizi'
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
  | 'shenmi'
  | 'sign'
  | 'stageUpNum'
  | 'sltPlay'
  | 'ufo'
  | 'xingyunwu'
  | 'youli'
  | 'zhuanpan';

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
  /** Screen width less the design's, and the safe margins at its top and bottom, in design units. */
  widthOffset: number;
  topDis: number;
  bottomDis: number;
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
  /** Grades of a tower. */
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
  /** The player's place in the ranking, once a service has told it. */
  meRank?: number;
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
  zhanli: Record<string, number>;

  /* Absent counts as off from here on. */

  /** Set by a host that has lost its connection: spending waits. */
  lostConnect?: boolean;
  /** Days since the ranking activity began, once somebody has asked. */
  disDay?: number;
  gameConfig?: { hdb?: number; sdtg?: unknown; [name: string]: unknown };
  /** The host's interstitials may show. */
  ttShowAD?: boolean;
  pvpLock?: boolean;
  /** Fun Challenge: its map is shown, its fight runs. `fights` keeps both. */
  tiaozhaning?: boolean;
  tiaozhanStart?: boolean;
  /** Month card and super month card run. */
  yk0?: boolean;
  yk1?: boolean;
  gotoPay?: boolean;
  /** Packs whose rooms have been open since the game began. */
  seenPacks?: readonly GiftPack[];
}

export type BagKind = keyof Bag;
