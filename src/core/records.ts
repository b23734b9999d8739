import type { Goods } from '../contracts/store.ts';
import type { ITEM } from '../data/itemIds.ts';
import type { MatchRecord } from '../matches/core/entry.ts';
import type { MatchMark } from '../matches/net/protocol.ts';
import type { B64Num, B64TagNum } from './encoding.ts';
import type { Gain } from './gains.ts';

/** The shapes of everything the player owns. Field names keep their stored spellings: old saves carry them. */

/** Gold, damage, hit points: see numMath.ts. */
export interface BigNum {
  value: number;
  unit: number;
}

/** Cell of the battlefield: column from the left, row from the top. */
export interface Cell {
  x: number;
  y: number;
}

/** 1 light (with the gods), 2 shadow (with the demons), 3 towers. */
export type PieceType = 1 | 2 | 3;

/** What a cannon above level 12 has grown. */
export interface StarCannonRecord {
  /** Serial number, never given twice. */
  i: number;
  /** Strengthen level, from 1. */
  l: B64Num;
  star: B64Num;
  /** Talent of gods and demons, 0.1 to 1. */
  tf?: B64Num;
  /** Crystals by slot: grade or "n", joined by "_". */
  eq?: string;
  /** Pedestal. */
  dz?: number;
  /** Orb kind and level, joined by "_". */
  fq?: string;
}

export type TowerSkill = [skill: number, value: number];

export interface TowerRecord {
  /** 0 base, 1 poison, 2 wind, 3 fire, 4 light. */
  t: number;
  z?: TowerSkill;
  f?: TowerSkill[];
  /** Score, 0 to 10000. */
  n?: number;
}

export type PieceDetail = StarCannonRecord | TowerRecord;

/** A piece in one of the merge grid's lists; the list tells its type. */
export interface GridRecord {
  lv: number;
  d?: PieceDetail;
  /** Trials only: their lists mix the types. */
  type?: PieceType;
  /** Old saves only: the plain star count, or a tower's detail. */
  star?: unknown;
  hs?: unknown;
}

/** A piece on the battlefield. */
export interface MapRecord extends Cell {
  type: PieceType;
  lv: number;
  d?: PieceDetail;
  star?: unknown;
  hs?: unknown;
}

/** The cells of each road, from the one after its start to the end. */
export interface RoadRecord {
  road1: Cell[];
  road2?: Cell[];
  road3?: Cell[];
  mapIndex?: number;
}

/** Version, count and claimed tiers of an event. */
export type ActivityProgress = [version: number, count: B64Num, claimed: number[]];

type CountedEvent =
  'costDiamond' | 'sign' | 'changPao' | 'huiShou' | 'killMonster' | 'ufo' | 'fenglu' | 'pvpDrawNum' | 'composeStar';

export type EventRecord = Record<CountedEvent, ActivityProgress> & {
  /** Seconds online today. */
  dayOnLine: [seconds: B64Num, claimed: number[]];
  /** First payment of the day in yuan. */
  dayFirstPay: [yuan: number, claimed: number[]];
  /** By price: 1 paid, 2 claimed. */
  onePay: [version: number, marks: Record<string, 1 | 2>];
  /** Rankings: diamonds spent and yuan paid, and how much of it counts, once the days for the rewards have come. */
  useUP: [version: number, spent: B64Num, claimed: number, counts?: number];
  topUP: [version: number, claimed: number, paid?: number, counts?: number];
  /** Those of newcomers, once claimed. */
  newpTopUPGeted?: 1;
  newpUseUPGeted?: 1;
  /** Double-card layers claimed today. */
  fanbei: number[];
};

/** One season of the battle pass; dates as texts. */
export interface SeasonRecord {
  index: number;
  season: number;
  start: string;
  end: string;
  lv: B64Num;
  exp: B64Num;
  jinJie: number;
  geted: number[];
  h_geted: number[];
  quest: Record<'kill' | 'online' | 'stage' | 'compose' | 'rainbow' | 'lvUp', B64Num>;
  todyLvUp?: number;
  todyExp: B64Num;
  duihuan: Record<string, number>;
}

export interface PvpRecord {
  /** Marks a level counted by the present rules. */
  nl?: number;
  lv: B64TagNum;
  exp: B64TagNum;
  dwLv: B64TagNum;
  lvGetedIndex: B64TagNum;
  skill: number[];
  skillHave: number[];
  skillSuip: Record<string, B64TagNum>;
  bd: number[];
  bdHave: number[];
  bdSuip: Record<string, B64TagNum>;
  /** Helpers of the technologies, by slot. */
  zz?: string;
  /** Exclusive cannons by place, from 1: 0 while they are to be won, else level, "_" and 1 for those that fight. */
  zsD?: Record<number, 0 | string>;
  /** Levels of those that fight. */
  zs: number[];
  /** Star cards used. */
  bxTime: number;
  /** Seasons that ended in the highest tier. */
  king?: B64TagNum;
  /** A match against the computer runs. */
  fights?: 1;
  /** So does this one on a server; or it is 'won', and the server hasn't confirmed that yet. */
  online?: MatchMark;
  /** The month whose stars these are, and what the one before ended with. */
  month?: number;
  lastStars?: number;
  /** When the reward of a season was taken. */
  lastGetRank?: number;
  /** Seasons that have paid last: by their month, or by the name that a service gave to the one that followed. */
  paid?: (number | string)[];
  /** The first match is still to come. */
  guide?: number;
  activity: Record<'win' | 'playNum', ActivityProgress>;
}

export interface BagEntry {
  id: number;
  num: B64Num;
  /** Grade text of crystals and books: "a" and a number. */
  lv?: string;
}

export interface PetEquip {
  id: number;
  /** Rarity, 0.01 to 1; a bracelet's may be negative. */
  n: number | string;
  /** Set number, 1 to 9. */
  tz?: number;
}

export interface Bag {
  items: BagEntry[];
  boxs: BagEntry[];
  activity: never[];
  equips: (BagEntry | PetEquip)[];
}

export type SkinKind = 'bg' | 'fk' | 'road' | 'stone';

/** What each of the two pets has for itself. */
export interface StoredPet {
  /** -1 while none is owned. */
  id: number;
  lv: B64Num;
  exp: B64Num;
  /** Share that washes have added to its damage rate. */
  dp: B64Num;
  highSkill: boolean;
  equip: { xl?: PetEquip; head?: PetEquip; shou?: PetEquip };
}

export interface PetRecord extends StoredPet {
  havePets: number[];
  skill: Record<string, unknown>;
  todyBread: boolean;
  tempPet?: StoredPet;
  /** Levels of the artifacts, by number. */
  [artifact: `sq${number}`]: B64Num | undefined;
  youliTime?: number;
  youliTime_double?: number;
  yt?: number;
}

export interface VipRecord {
  lv: number;
  exp: B64Num;
  giftGeted: number[];
  payNum?: B64Num;
  firstPay?: Record<string, number>;
  activity?: CountedPayments;
  todayPay?: { num: B64Num; geted: number[] };
}

/** Something that an event counts, with its claimed tiers. */
export interface CountedPayments {
  version: number;
  num: B64Num;
  geted: number[];
}

export interface PaidDays extends CountedPayments {
  /** A day counts once; the weekday tells the days apart. */
  lastPayDay: number;
}

/** Wishes for gods and demons, with the player's own period. */
export interface WishRecord {
  start: number;
  end: number;
  signGeted: number[];
  /** Claimed today. */
  questGeted: Record<string, 1>;
  boxBuy: [value: B64Num, supreme: number];
  /** Every period after the first has all targets. */
  free?: 1;
  /** The kind that is wished for. */
  pao?: number;
}

/** Exclusive stones, with the player's own period. */
export interface StonesRecord {
  start: number;
  end: number;
  /** Tiers of payments that have been claimed. */
  lcGeted: number[];
  /** Layers that have been opened. */
  q: B64Num;
  /** Yuan paid. */
  cz: B64Num;
  /** Cards to be drawn for nothing. */
  free: B64Num;
}

/** An order for money. */
export interface OrderRecord {
  id: number;
  goods: Goods;
  yuan: number;
  /** When it was heard that nobody has paid, in ms. */
  refused?: number;
  /** It was heard again much later: the next start forgets the order. */
  over?: true;
}

export type AchievementKey = 'ad' | 'diamond' | 'sign' | 'onLine' | 'add';

/** The stage to play next, and free tries left today. */
export interface TrialRecord {
  stage?: B64Num;
  freeTime?: B64Num;
}

export interface UserData {
  id: number;
  openId: number | null;
  /** Of the account kit of some channels. */
  uid?: number | string;
  inviter: number;
  area: number;
  /** Encoded as in an address. */
  areaName?: string;
  usedCode: string[];
  /** Current stage, counted from 0 and shown plus 1. */
  stage: number;
  bestStage: number;
  /** Mirror of `monT`, which is what every change starts from. */
  money: BigNum;
  diamond: B64Num;
  gem: B64Num;
  questBuff: B64Num;
  rainbowExp: number;
  maxComposeNum: number;
  addNum: number;
  firstGame: boolean;
  firstGameGuideStep: number;
  newPlayerGiftGeted: boolean;
  newPlayerGiftTipTimes: number;
  doubleDamageTime: number;
  addTimeReduceTime: number;
  helpFullTime: number;
  onePaoFreeTime: number;
  todyAdTimes: number;
  creazyType: { date: number; type: 1 | 2 } | null;
  /** When the half day began in which these videos were watched. */
  adHalf?: number;
  toadyQuestTimes: number;
  todySigned: boolean;
  signDay: number;
  signFirstRound: boolean;
  todyShareGiftGet: boolean;
  xiPaoTime: number;
  onePaoTime: number;
  tenPaoTime: number;
  adDiamondTime: number;
  adDiamondMaxTime: number;
  achievement: Record<Exclude<AchievementKey, 'onLine'>, B64Num> & { onLine: number };
  achievementLv: Record<AchievementKey, B64Num>;
  vip: VipRecord;

  /** Gold as a text, see gold.ts. */
  monT: string;
  suiPian: B64Num;
  bag: Bag;
  /** Last serial number given to a star cannon. */
  NV: number;
  /** Bought today by item, exchanged today by goods. */
  dayXianGou: Record<string, number>;
  jifenXG: Record<string, number>;
  costjf: number;
  pf: Record<SkinKind, { use: number; have: number[] }>;
  yk: { todyGet: number[]; have: number[]; start: number[] };
  pet: PetRecord;
  activity: EventRecord;
  notice: { version: number | string; geted: boolean };
  pvpData: PvpRecord;
  tiaozhan: { stage: B64Num; times: number; guide?: number; buff: { cannon: B64Num; magic: B64Num } };
  zhanling: SeasonRecord;
  todyZhanbu: number;
  todyUfo: number;
  email: unknown[];
  /** Orders granted so far. */
  parRecord: number[];
  /** Accounts reported and accounts liked. */
  visitData: [reported: number[], liked: number[]];

  /** The fields below join the record at start or when a feature is first used. */
  stageM?: [stage: B64Num, bestStage: B64Num];
  onlineTime?: number;
  /** Draws until the lucky house may give its top prize. */
  xinwuBase?: number;
  /** Trial tower: its keys by video today, and for both trials the pace and whether damage is hidden. */
  slt?: TrialRecord & { adNum?: number; spe?: B64Num; hideD?: 1 };
  /** Demon king: tries lost in a row, what they have left of him, and what the last one did to him. */
  mow?: TrialRecord & { lt?: number; mwHP?: BigNum; dmg?: BigNum };
  xy?: WishRecord;
  actZS?: StonesRecord;
  /** Draws of cannons, while they are counted. */
  chou?: CountedPayments;
  /** Days with a payment within a week of the player's own, and days with large ones. */
  lianchong?: PaidDays & { start: string; end: string };
  lianchong30?: PaidDays;
  /** Tiers that newcomers have claimed, and when they came. */
  xinshou?: { start: string; geted: number[] };
  /** When newcomers are ranked, as dates in texts; a service may set it. */
  rankActivity?: { startTime: string; giftTime: string; endTime: string };
  /** Either says that the reward has been taken. */
  rankMathGiftGeted?: boolean;
  rt?: number;
  /** Days until it begins anew, days that were paid for, and what has been and may be claimed. */
  mrhl?: { d: number; n: B64Num; geted: number[]; geted68: B64Num; geted128: B64Num };
  userName?: string;
  /** One new name costs nothing. */
  freeEditName?: 1;
  todyShared?: boolean;
  /** He has told friends of the game at all. */
  haveShared?: boolean;
  /** Friends invited, and those past each stage, whose goals were paid and have begun anew. */
  paidFriends: number[];
  /** When the player chose never to see the tip after a defeat again. Test values once closed it with `true`. */
  dieTipClosed?: number | boolean;
  /** The pay edition has a pack for those who lose for the first time, and it is offered until then. */
  firstDie?: 1;
  /** Until when packs are offered: see data/giftPacks.ts. */
  losebuyTime?: number;
  petbuyTime?: number;
  taloubuyTime?: number;
  chuizibuyTime?: number;
  zhanlingbuyTime?: number;
  zhanbubuyTime?: number;
  pvpbuyTime?: number;
  lastLoginDayTime?: number;
  timeGiftT?: number;
  doubleMoney?: number;
  rankMoneyTime?: number;
  /** A boss was beaten, and his gift is still to be opened. */
  bossGift?: boolean;
  /** The player has been shown what star cannons open. */
  starRooms?: 1;
  /** The stage whose news the player has not followed yet. */
  unlocked?: number;
  adForZhanling?: number;
  /** "a" and the festival gifts that dropped today. */
  sdtgNum?: string;
  /** When the account began, in ms; the first ones didn't keep it. */
  regDate?: number;
  /** What was used today of something that a day allows. */
  todyBuyExp30?: number;
  todyBuyExp118?: number;
  /** 0 once the day's first payment has brought its cannons. */
  todyChargeGift_ruzo7?: number;
  shenmiRefreshTime?: number;
  zhuanpanCount?: number;
  pvpAdSuip?: number;
  todyZhanbuTicket?: 1;
  rkmn?: B64Num;
  /** Meals of the day that have been claimed. */
  dayGift?: (1 | null)[];
  /** Videos left today for points in the store and for stones in matches. */
  adJifenTime?: number;
  adZssTime?: number;
  /** A match against the computer runs, as `pvpData.fights` says, too. */
  pvpDJGame?: true;
  /** Ordered for money and not handed over yet, the oldest first. */
  orders?: OrderRecord[];
  /** Promised by popups that the player has not taken yet. */
  owed?: Gain[][];
}

export interface GameSet {
  b_audio: boolean;
  b_effect: boolean;
  b_sign?: boolean;
  /** Hides damage below a ten-thousandth of the monster's hit points. */
  b_damageHide?: boolean;
  /** Hides all damage. */
  b_damageHide2?: boolean;
  b_star?: boolean;
}

export interface TimeData {
  lastDate: number | null;
  todyOpenTimes: number;
  todyPlayTime: number;
  /** Hours away that the player has not been paid for yet. */
  away?: number;
  /** Building charges that these hours have already brought. */
  awayCharges?: number;
}

export interface ResearchEntry {
  id: number;
  lv?: B64Num;
}

export interface ResearchData {
  research1: ResearchEntry[];
  research2: ResearchEntry[];
  /** Star cannons seen. */
  research3: ResearchEntry[];
  /** Technology levels by row. */
  research4: B64Num[];
}

export interface StoneData {
  haveStone: { id: number; lv: number; num: number; type: number }[];
  /** -2 locked, -1 opens at its stage, -3 open and empty, else the rune in the slot. */
  stoneUsed: number[][];
}

export interface BoxData {
  mapBox: MapRecord[];
  haveBoxType1: GridRecord[];
  haveBoxType2: GridRecord[];
  haveBoxType3: GridRecord[];
  talouData: { createTime: number; lvUpTime: number };
  sltBoxs?: MapRecord[];
  mwBoxs?: MapRecord[];
  /** Crates of the player's own match field, and the road past them. */
  pvpBoxs?: Cell[];
  pvpPath?: RoadRecord;
}

export interface BountyRecord {
  /** End of the month, in seconds. */
  endTime: number;
  /** Stars, place of the prize, end in seconds and a tag, joined by "_"; the newest first. */
  quest: string[];
  /** Bounties done with 4 to 7 stars: "a" and their count, "b" once the goal has been claimed. */
  yuedu: string[];
  /** A day has begun: the board is still to be drawn anew. */
  new?: boolean;
}

/** Quest key to [progress, claimed]; `xsData` is the bounty board's. */
export type QuestData = Record<string, [progress: number, claimed: number]> & { xsData?: BountyRecord };

export interface MysteryItem {
  id: number;
  num: number;
  /** Percent of the price that is left to pay. */
  zhekou: number;
  done?: 1;
}

/** An offer of the mystery shop: items, tickets by the place of their pack, or a set of pet equipment by its place. */
export type MysteryOffer =
  MysteryItem | { id: typeof ITEM.luckyTicket; jqIndex: number; done?: 1 } | { id: 'pet'; index: number; done?: 1 };

export interface MysteryRecord {
  /** When new offers are due. */
  refreshTime: number;
  list: MysteryOffer[];
}

export interface Records {
  userData: UserData;
  gameSet: GameSet;
  timeData: TimeData;
  researchData: ResearchData;
  stoneData: StoneData;
  boxData: BoxData;
  questData: QuestData;
  shareData: Record<string, { num: number; done: number }>;
  mapPathData: RoadRecord | null;
  insertAdData: { bannerCloseTime: number; insertShowTimes: number };
  shenmiData: MysteryRecord | undefined;
  /** The last match, to be watched again. */
  pvpRecord: { list: MatchRecord[] } | undefined;
  version: number;
}

export type RecordKey = keyof Records;
