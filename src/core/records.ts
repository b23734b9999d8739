import type { Goods } from '../contracts/store.ts';
import type { ITEM } from '../data/itemIds.ts';
import type { MatchRecord } from '../matches/core/entry.ts';
import type { MatchId } from '../matches/net/protocol.ts';
import type { B64Num, B64TagNum } from './encoding.ts';
import type { Gain } from './gains.ts';

/** Types of everything that is saved. Field names keep their original spelling, because existing saves contain it. */

/** A big number for gold, damage and hit points. See numMath.ts. */
export interface BigNum {
  value: number;
  unit: number;
}

/** A cell of the battlefield: column from the left, row from the top. */
export interface Cell {
  x: number;
  y: number;
}

/** 1: light cannons and gods, 2: shadow cannons and demons, 3: towers. */
export type PieceType = 1 | 2 | 3;

/** Details of a cannon that has stars (above level 12). */
export interface StarCannonRecord {
  /** Unique serial number. */
  i: number;
  /** Strengthening level, from 1. */
  l: B64Num;
  star: B64Num;
  /** Talent of gods and demons, 0.1 to 1. */
  tf?: B64Num;
  /** Grades of the crystals in its four slots, joined by "_". An empty slot is "n". */
  eq?: string;
  /** Number of the pedestal, from 0. */
  dz?: number;
  /** Kind and level of its magic orb, joined by "_". */
  fq?: string;
}

export type TowerSkill = [skill: number, value: number];

export interface TowerRecord {
  /** Kind: 0 basic, 1 poison, 2 wind, 3 fire, 4 light. */
  t: number;
  /** Main skill. */
  z?: TowerSkill;
  /** Side skills, one for each grade. */
  f?: TowerSkill[];
  /** Score, 0 to 10000. */
  n?: number;
}

export type PieceDetail = StarCannonRecord | TowerRecord;

/** A piece in one of the lists of the merge grid. The list determines its type. */
export interface GridRecord {
  lv: number;
  d?: PieceDetail;
  /** Only in trials, where one list contains all types. */
  type?: PieceType;
  /** Only in old saves: the number of stars, or the details of a tower. */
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

/** Progress of an event: version, count and claimed tiers. */
export type ActivityProgress = [version: number, count: B64Num, claimed: number[]];

type CountedEvent =
  'costDiamond' | 'sign' | 'changPao' | 'huiShou' | 'killMonster' | 'ufo' | 'fenglu' | 'pvpDrawNum' | 'composeStar';

export type EventRecord = Record<CountedEvent, ActivityProgress> & {
  /** Seconds online today. */
  dayOnLine: [seconds: B64Num, claimed: number[]];
  /** First payment of the day in yuan. */
  dayFirstPay: [yuan: number, claimed: number[]];
  /** Single-payment event. State of each price: 1 paid, 2 claimed. */
  onePay: [version: number, marks: Record<string, 1 | 2>];
  /**
   * Rankings of spent diamonds and paid yuan. `counts` is the amount when the rewards became available; later payments
   * don't count.
   */
  useUP: [version: number, spent: B64Num, claimed: number, counts?: number];
  topUP: [version: number, claimed: number, paid?: number, counts?: number];
  /** Set once the reward of a newcomer ranking has been claimed. */
  newpTopUPGeted?: 1;
  newpUseUPGeted?: 1;
  /** Layers of the double-card event that were claimed today. */
  fanbei: number[];
};

/** A season of the battle pass. Its dates are ISO texts. */
export interface SeasonRecord {
  index: number;
  season: number;
  start: string;
  end: string;
  lv: B64Num;
  exp: B64Num;
  /** 1 once a pass card has unlocked the advanced rewards. */
  jinJie: number;
  /** Levels whose rewards have been claimed: normal, and advanced. */
  geted: number[];
  h_geted: number[];
  quest: Record<'kill' | 'online' | 'stage' | 'compose' | 'rainbow' | 'lvUp', B64Num>;
  todyLvUp?: number;
  todyExp: B64Num;
  /** How often each article of the exchange was bought. */
  duihuan: Record<string, number>;
}

export interface PvpRecord {
  /** 1 if the experience follows the current rules. Old saves lack it. */
  nl?: number;
  /** Match level, from 0, and the experience on that level. */
  lv: B64TagNum;
  exp: B64TagNum;
  /** Stars of the current season. */
  dwLv: B64TagNum;
  /** Index of the last claimed level box, -1 for none. */
  lvGetedIndex: B64TagNum;
  /** Skills: carried into matches, owned, and their fragments. The next three are the same for technologies. */
  skill: number[];
  skillHave: number[];
  skillSuip: Record<string, B64TagNum>;
  bd: number[];
  bdHave: number[];
  bdSuip: Record<string, B64TagNum>;
  /** Helper technologies by slot, joined by "_". */
  zz?: string;
  /** Exclusive cannons by number, from 1: 0 if not owned, otherwise the level, "_" and 1 if it is in the line-up. */
  zsD?: Record<number, 0 | string>;
  /** Levels of the exclusive cannons in the line-up, 0 for the others. */
  zs: number[];
  /** Number of star cards used. */
  bxTime: number;
  /** Number of seasons that ended in the highest tier. */
  king?: B64TagNum;
  /** Set while a match against the computer is running. Still set at the next start if the player left the match. */
  fights?: 1;
  /** Id of the running match on a server, or 'won' while the server hasn't confirmed a victory yet. */
  online?: MatchId;
  /** Month of the current season. */
  month?: number;
  /** Stars and month of the season that has ended last. */
  lastStars?: number;
  lastMonth?: number;
  /** When a season reward was last claimed, in ms. */
  lastGetRank?: number;
  /**
   * Seasons whose rewards were claimed last: by month, or by the name that a ranking service gave to the following
   * season.
   */
  paid?: (number | string)[];
  /** 1 until the first match. */
  guide?: number;
  activity: Record<'win' | 'playNum', ActivityProgress>;
}

export interface BagEntry {
  id: number;
  num: B64Num;
  /** Grade of crystals and books: "a" and a number. */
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

/** The values of a single pet. The player can have two. */
export interface StoredPet {
  /** -1 if the player has no pet. */
  id: number;
  lv: B64Num;
  exp: B64Num;
  /** Damage bonus from wash pills, as a share. */
  dp: B64Num;
  highSkill: boolean;
  equip: { xl?: PetEquip; head?: PetEquip; shou?: PetEquip };
}

export interface PetRecord extends StoredPet {
  havePets: number[];
  skill: Record<string, unknown>;
  todyBread: boolean;
  tempPet?: StoredPet;
  /** Levels of the relics, by their number. */
  [relic: `sq${number}`]: B64Num | undefined;
  /** Travel: seconds so far, seconds that count twice with the light set, and the start in ms. */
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

/** An amount that an event counts, and the tiers that have been claimed. */
export interface CountedPayments {
  version: number;
  num: B64Num;
  geted: number[];
}

export interface PaidDays extends CountedPayments {
  /** Weekday of the last day that was counted. Each day counts only once. */
  lastPayDay: number;
}

/** Wish event, in which the player collects stones for a god or demon. Each player has a period of their own. */
export interface WishRecord {
  start: number;
  end: number;
  signGeted: number[];
  /** Quests whose rewards were claimed today. */
  questGeted: Record<string, 1>;
  /** Number of chests bought: value chests and supreme chests. */
  boxBuy: [value: B64Num, supreme: number];
  /** 1 from the player's second period on, which offers all gods and demons. */
  free?: 1;
  /** Kind id of the chosen god or demon. */
  pao?: number;
}

/** Exclusive-stone event. Each player has a period of their own. */
export interface StonesRecord {
  start: number;
  end: number;
  /** Payment tiers that have been claimed. */
  lcGeted: number[];
  /** Number of layers that have been opened. */
  q: B64Num;
  /** Yuan paid during the event. */
  cz: B64Num;
  /** Free draws that are left. */
  free: B64Num;
}

/** A purchase with real money. */
export interface OrderRecord {
  id: number;
  goods: Goods;
  yuan: number;
  /** When the payment was first reported as missing, in ms. It can still arrive later. */
  refused?: number;
  /** Still not paid long after that, so the next start deletes the order. */
  over?: true;
}

export type AchievementKey = 'ad' | 'diamond' | 'sign' | 'onLine' | 'add';

/** The next stage to play, and the free tries that are left today. */
export interface TrialRecord {
  stage?: B64Num;
  freeTime?: B64Num;
}

export interface UserData {
  id: number;
  openId: number | null;
  /** Account id from the login of some channels. */
  uid?: number | string;
  inviter: number;
  area: number;
  /** URI-encoded. */
  areaName?: string;
  usedCode: string[];
  /** Current stage, counted from 0. It is displayed plus 1. The game starts at most one stage below the best. */
  stage: number;
  bestStage: number;
  /** Decoded copy of `monT`. Every change starts from `monT`. */
  money: BigNum;
  diamond: B64Num;
  gem: B64Num;
  /** Damage bonus from completed daily quests, as a share. It is permanent. */
  questBuff: B64Num;
  /** Points in the rainbow gauge. */
  rainbowExp: number;
  /** Number of cells on a tab of the merge grid. */
  maxComposeNum: number;
  /** Building charges that are left. */
  addNum: number;
  /** The first game, with its tutorial, is still running. */
  firstGame: boolean;
  firstGameGuideStep: number;
  newPlayerGiftGeted: boolean;
  /** How often the newcomer gift was offered. */
  newPlayerGiftTipTimes: number;
  /** Remaining seconds of double damage and of faster building. */
  doubleDamageTime: number;
  addTimeReduceTime: number;
  /** Seconds until the next help gift and until the next free cannon draw. */
  helpFullTime: number;
  onePaoFreeTime: number;
  /** Videos watched in the current half day, which began at `adHalf` (in ms). */
  todyAdTimes: number;
  adHalf?: number;
  /** Crazy state: when it began, in ms, and 1 for half-crazy or 2 for crazy. */
  creazyType: { date: number; type: 1 | 2 } | null;
  /** Number of daily quests that were claimed today. */
  toadyQuestTimes: number;
  todySigned: boolean;
  /** Index of the next day in the sign-in calendar. The first calendar has only seven days. */
  signDay: number;
  signFirstRound: boolean;
  todyShareGiftGet: boolean;
  /** Reforges, single cannon draws for a video, and draws of ten cannons that are left today. */
  xiPaoTime: number;
  onePaoTime: number;
  tenPaoTime: number;
  /** Videos for diamonds: left today, and available each day. */
  adDiamondTime: number;
  adDiamondMaxTime: number;
  achievement: Record<Exclude<AchievementKey, 'onLine'>, B64Num> & { onLine: number };
  achievementLv: Record<AchievementKey, B64Num>;
  vip: VipRecord;

  /** Gold as an encoded text, see gold.ts. */
  monT: string;
  suiPian: B64Num;
  bag: Bag;
  /** Last serial number given to a star cannon. */
  NV: number;
  /** Number of items bought today, and of articles exchanged for points today. */
  dayXianGou: Record<string, number>;
  jifenXG: Record<string, number>;
  /** Points spent so far. */
  costjf: number;
  /** Chosen and owned skins. */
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
  /** Ids of the orders that have been delivered. */
  parRecord: number[];
  /** Accounts that the player has reported, and accounts that they have liked. */
  visitData: [reported: number[], liked: number[]];

  /* The fields below are added at the start or when a feature is first used. */
  /** Encoded stages. When a save is loaded, they count instead of the plain ones. */
  stageM?: [stage: B64Num, bestStage: B64Num];
  onlineTime?: number;
  /** Draws until the lucky house can give a token. */
  xinwuBase?: number;
  /**
   * Trial tower. `adNum` counts today's keys for videos. The speed `spe` and hidden damage `hideD` apply to both
   * trials.
   */
  slt?: TrialRecord & { adNum?: number; spe?: B64Num; hideD?: 1 };
  /** Demon king: tries lost in a row, his remaining hit points, and the damage of the last try. */
  mow?: TrialRecord & { lt?: number; mwHP?: BigNum; dmg?: BigNum };
  xy?: WishRecord;
  actZS?: StonesRecord;
  /** Cannon draws, counted for an event. */
  chou?: CountedPayments;
  /** Days with a payment in a week of the player's own, and days with at least 30 yuan. */
  lianchong?: PaidDays & { start: string; end: string };
  lianchong30?: PaidDays;
  /** Newcomer event: when the player started, and the claimed tiers. */
  xinshou?: { start: string; geted: number[] };
  /** Dates of the newcomer rankings, as texts. A service can set them. */
  rankActivity?: { startTime: string; giftTime: string; endTime: string };
  /** Either one means that the reward of the newcomers' progress ranking has been claimed. */
  rankMathGiftGeted?: boolean;
  rt?: number;
  /**
   * Luxury gift event: nights until it restarts, days with a payment, claimed days, and gifts for 68 and 128 yuan that
   * can be claimed.
   */
  mrhl?: { d: number; n: B64Num; geted: number[]; geted68: B64Num; geted128: B64Num };
  userName?: string;
  /** The next change of name is free. */
  freeEditName?: 1;
  todyShared?: boolean;
  /** The player has shared the game at least once. */
  haveShared?: boolean;
  /** Friends rewarded before the goals last restarted: all invited ones, and those past stage 50, 100 and 300. */
  paidFriends: number[];
  /** When the player turned off the tip after a defeat, in ms. Old test builds stored `true` without asking. */
  dieTipClosed?: number | boolean;
  /** Pay edition: set until the first defeat, which starts the offer of a pack. */
  firstDie?: 1;
  /** When the offers of gift packs end, in ms. See data/giftPacks.ts. */
  losebuyTime?: number;
  petbuyTime?: number;
  taloubuyTime?: number;
  chuizibuyTime?: number;
  zhanlingbuyTime?: number;
  zhanbubuyTime?: number;
  pvpbuyTime?: number;
  /** Local midnight of the last day on which the player has played, in ms. */
  lastLoginDayTime?: number;
  /** When the game was started for the first time, in ms. */
  timeGiftT?: number;
  /** Remaining seconds of double gold. */
  doubleMoney?: number;
  /** When the player began to earn the current salary, in ms. Earlier if the remaining time was halved. */
  rankMoneyTime?: number;
  /** A boss was defeated, and the player hasn't opened the gift yet. */
  bossGift?: boolean;
  /** The player has been shown the features that star cannons unlock. */
  starRooms?: 1;
  /** Stage that unlocked something the player hasn't been shown yet. */
  unlocked?: number;
  /** Videos that were not exchanged for a pass card yet. */
  adForZhanling?: number;
  /** "a" and the number of festival gifts dropped today. */
  sdtgNum?: string;
  /** When the account was created, in ms. The oldest accounts lack it. */
  regDate?: number;
  /* What the player has used today of daily limits. */
  todyBuyExp30?: number;
  todyBuyExp118?: number;
  /** 0 once today's first payment has brought its cannons. */
  todyChargeGift_ruzo7?: number;
  shenmiRefreshTime?: number;
  zhuanpanCount?: number;
  pvpAdSuip?: number;
  todyZhanbuTicket?: 1;
  /** Number of salaries that were claimed today. */
  rkmn?: B64Num;
  /** Daily meal gifts that have been claimed. */
  dayGift?: (1 | null)[];
  /** Videos left today: for points in the store, and for exclusive stones. */
  adJifenTime?: number;
  adZssTime?: number;
  /** Set together with `pvpData.fights`. */
  pvpDJGame?: true;
  /** Orders that have not been delivered yet, oldest first. */
  orders?: OrderRecord[];
  /** Rewards that popups have promised and the player hasn't claimed yet. */
  owed?: Gain[][];
}

/** Switches in the settings. */
export interface GameSet {
  /** Music, and sound effects. */
  b_audio: boolean;
  b_effect: boolean;
  /** The sign-in opens by itself. */
  b_sign?: boolean;
  /** Hides damage below 0.01 % of the monster's hit points. */
  b_damageHide?: boolean;
  /** Hides all damage. */
  b_damageHide2?: boolean;
  /** Automatic merging includes star cannons that have not been strengthened. */
  b_star?: boolean;
}

export interface TimeData {
  lastDate: number | null;
  todyOpenTimes: number;
  todyPlayTime: number;
  /** Hours away from the game whose gold hasn't been claimed yet. */
  away?: number;
  /** Building charges that the player has already received for these hours. */
  awayCharges?: number;
}

export interface ResearchEntry {
  id: number;
  lv?: B64Num;
}

export interface ResearchData {
  research1: ResearchEntry[];
  research2: ResearchEntry[];
  /** Star cannons, gods and demons that the player has owned. */
  research3: ResearchEntry[];
  /** Levels of the technologies, in the order of their table. */
  research4: B64Num[];
}

export interface StoneData {
  haveStone: { id: number; lv: number; num: number; type: number }[];
  /** Content of each slot: -2 locked, -1 the next to open, -3 open and empty, otherwise the id of the rune. */
  stoneUsed: number[][];
}

export interface BoxData {
  mapBox: MapRecord[];
  haveBoxType1: GridRecord[];
  haveBoxType2: GridRecord[];
  haveBoxType3: GridRecord[];
  talouData: { createTime: number; lvUpTime: number };
  /** Line-ups for the trial tower and the demon king. */
  sltBoxs?: MapRecord[];
  mwBoxs?: MapRecord[];
  /** Crates on the player's own match field, and the road that leads around them. */
  pvpBoxs?: Cell[];
  pvpPath?: RoadRecord;
}

export interface BountyRecord {
  /** End of the month, in seconds. */
  endTime: number;
  /** Bounties, newest first. Each is its stars, the index of its prize, its end in seconds and a tag, joined by "_". */
  quest: string[];
  /** Monthly goals for bounties with 4 to 7 stars: "a" and the number completed, with "b" instead once claimed. */
  yuedu: string[];
  /** A new day has begun, so new bounties have to be drawn. */
  new?: boolean;
}

/** Quest key to [progress, claimed]. `xsData` belongs to the bounty board. */
export type QuestData = Record<string, [progress: number, claimed: number]> & { xsData?: BountyRecord };

export interface MysteryItem {
  id: number;
  num: number;
  /** Discounted price in percent of the normal one. */
  zhekou: number;
  done?: 1;
}

/** An offer of the mystery shop: an item, a pack of tickets by its index, or a set of pet equipment by its index. */
export type MysteryOffer =
  MysteryItem | { id: typeof ITEM.luckyTicket; jqIndex: number; done?: 1 } | { id: 'pet'; index: number; done?: 1 };

export interface MysteryRecord {
  /** When the offers change, in ms. */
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
  /** The last match, for the replay. */
  pvpRecord: { list: MatchRecord[] } | undefined;
  version: number;
}

export type RecordKey = keyof Records;
