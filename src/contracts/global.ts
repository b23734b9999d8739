import type { AchievementKey, Bag } from '../core/records.ts';
import type { GiftPack } from './store.ts';

/** Bonuses from runes. Times are in seconds. */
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

/** Bonuses from technologies. Damage and chances are in percent. */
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

/** Bonuses from towers, as fractions: they strengthen cannons and reduce the hit points of monsters. */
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

/** Remaining time in days, hours, minutes and seconds. */
export interface TimeLeft {
  d: number;
  h: number;
  m: number;
  s: number;
}

/** Actions that are counted for daily quests, achievements, the battle pass or events. */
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

/** Limits an event to certain players. If a field is missing, the condition applies to everybody. */
export interface ActivityCondition {
  id?: number;
  name?: string;
  /** ">=", "<=", "=" or "!=". */
  condition?: string;
  count?: number | string;
  /** How it is combined with the other conditions: "and" (default) or "or". */
  mergetCondition?: string;
}

/** Tuning values and switches that change while the game runs. */
export interface GlobalState {
  /** Pay edition, with purchases and VIP levels. Otherwise it is the video edition, with rewarded videos. */
  payGame: boolean;
  test: boolean;
  cantPay: boolean;
  gameVesion: string;

  /** Seconds between two copies of the save on a server. */
  netSaveDisTime: number;
  /** How much wider the screen is than the design, and the safe margins at the top and bottom, in design units. */
  widthOffset: number;
  topDis: number;
  bottomDis: number;
  /** Small diamond rewards are doubled. Set by services. */
  isMonday: boolean;
  /** Points of a full rainbow gauge, which gains one per second, and the length of rainbow time in seconds. */
  rainbowExpMax: number;
  rainBowTime: number;
  /** Frames before a resting cannon plays its idle animation. */
  toBeHoldTime: number;
  /** Cells on one page of the merge grid, and on the whole grid without technologies. */
  composeFullNum: number;
  initialMaxComposeNum: number;
  /** Maximum number of building charges and seconds per charge, each without and with technologies. */
  initialAddBoxMaxNum: number;
  addBoxMaxNum: number;
  oAddBoxDisCd: number;
  addBoxDisCd: number;
  offLineMaxHour: number;
  /** Highest grade of a tower. */
  talouMaxLv: number;
  /** Seconds between two UFOs, without and with runes. */
  oUfoTime: number;
  ufoTime: number;
  /** Space for pet equipment, without and with technologies. */
  equipBaseNum: number;
  equipNum: number;
  /** Daily limits: draws in the lucky house, ten-draws in the store, and reforges. */
  zhanbulimit: number;
  tenPaoMaxTimes: number;
  xiPaoMaxTimes: number;
  /** Damage below this fraction of a monster's hit points can be hidden. */
  damageHideBasePer: number;
  vipBuff: number;
  /** Experience per level of the battle pass. */
  zhanLingLvUpNeed: number;
  /** Travels of the pet: longest and shortest time in minutes, and the price of a minute. */
  youliMaxTime: number;
  youliLessTime: number;
  youliCost: number;
  /** Set bonus of the pet's equipment, from 0 to 9. */
  tzSkill: number;
  /** The player's place in the ranking, once a service has returned it. */
  meRank?: number;
  /** When the clock was last read, in ms; 0 before the first time. */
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

  /* From here on, a missing value counts as off. */

  /** Set by a host that has lost its connection. Purchases wait meanwhile. */
  lostConnect?: boolean;
  /** Days since the ranking event began. Calculated when it is first needed. */
  disDay?: number;
  /** Set by services: `hdb` multiplies the gold from kills, and `sdtg` lets monsters drop festival gifts. */
  gameConfig?: { hdb?: number; sdtg?: unknown; [name: string]: unknown };
  /** The host's interstitials may be shown. */
  ttShowAD?: boolean;
  /** Fun Challenge: its map is open, and its fight is running. Set by `fights`. */
  tiaozhaning?: boolean;
  tiaozhanStart?: boolean;
  /** The month card and the super month card are active. */
  yk0?: boolean;
  yk1?: boolean;
  /** Gift packs whose features the player has opened since the game started. */
  seenPacks?: readonly GiftPack[];
}

export type BagKind = keyof Bag;
