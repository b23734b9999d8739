import { zhanlingDuihuanConfig, zhanlingQuest } from '../data/battlePass.ts';
import { questNeedNum, shareNeedNum } from '../data/quests.ts';
import { stoneType } from '../data/runes.ts';
import { researchType } from '../data/technologies.ts';
import { type B64Num, encodeTagNum, ONE, ZERO } from './encoding.ts';
import type { ActivityProgress, EventRecord, Records, SeasonRecord, StoneData, UserData } from './records.ts';

/** The records of a new player. Old saves get the fields that they lack from here, too. */

/** Returns a record with the keys of the table and a new value for each. */
const each = <Key extends string | number, Value>(table: Record<Key, unknown>, value: () => Value) =>
  Object.fromEntries(Object.keys(table).map((key) => [key, value()])) as Record<Key, Value>;

const counter = (): ActivityProgress => [1, ZERO, []];

/** Returns the local midnight before `now`, plus some days, in the date format of the records. */
export function dayText(now: number, daysLater = 0): string {
  const day = new Date(now);
  day.setHours(0, 0, 0, 0);
  day.setDate(day.getDate() + daysLater);
  return day.toISOString();
}

export const newSeason = (now: number, index = 1): SeasonRecord => ({
  index,
  season: new Date(now).getMonth() + 1,
  start: dayText(now),
  end: dayText(now, 30),
  lv: ONE,
  exp: ZERO,
  jinJie: 0,
  geted: [],
  h_geted: [],
  quest: each(zhanlingQuest, (): B64Num => ZERO),
  todyLvUp: 0,
  todyExp: ZERO,
  duihuan: each(zhanlingDuihuanConfig, () => 0),
});

const newEvents = (): EventRecord => ({
  costDiamond: counter(),
  sign: counter(),
  changPao: counter(),
  huiShou: counter(),
  killMonster: counter(),
  ufo: counter(),
  fenglu: counter(),
  pvpDrawNum: counter(),
  composeStar: counter(),
  useUP: [1, ZERO, 0],
  topUP: [1, 0],
  onePay: [1, {}],
  dayOnLine: [ZERO, []],
  dayFirstPay: [0, []],
  fanbei: [],
});

const newUser = (now: number): UserData => ({
  id: 0,
  openId: null,
  inviter: 0,
  area: 0,
  usedCode: [],
  stage: 0,
  bestStage: 0,
  money: { value: 0, unit: 0 },
  monT: '',
  diamond: ZERO,
  gem: ZERO,
  suiPian: ZERO,
  questBuff: ZERO,
  rainbowExp: 700,
  maxComposeNum: 12,
  addNum: 8,
  NV: 5100,
  firstGame: true,
  firstGameGuideStep: 0,
  newPlayerGiftGeted: false,
  newPlayerGiftTipTimes: 0,
  doubleDamageTime: 0,
  addTimeReduceTime: 0,
  helpFullTime: 0,
  onePaoFreeTime: 0,
  todyAdTimes: 0,
  creazyType: null,
  toadyQuestTimes: 0,
  todySigned: false,
  signDay: 0,
  signFirstRound: true,
  todyShareGiftGet: false,
  xiPaoTime: 8,
  onePaoTime: 5,
  tenPaoTime: 5,
  adDiamondTime: 5,
  adDiamondMaxTime: 5,
  todyZhanbu: 50,
  todyUfo: 60,
  achievement: { ad: ZERO, diamond: ZERO, sign: ZERO, onLine: 0, add: ZERO },
  achievementLv: { ad: ZERO, diamond: ZERO, sign: ZERO, onLine: ZERO, add: ZERO },
  vip: { lv: 0, exp: ZERO, giftGeted: [] },
  bag: { items: [], boxs: [], activity: [], equips: [] },
  dayXianGou: {},
  jifenXG: {},
  costjf: 0,
  parRecord: [],
  pf: each({ bg: 0, fk: 0, road: 0, stone: 0 }, () => ({ use: 0, have: [0] })),
  yk: { todyGet: [0, 0], have: [0, 0], start: [0, 0] },
  activity: newEvents(),
  notice: { version: 0, geted: false },
  email: [],
  visitData: [[], []],
  paidFriends: [0, 0, 0, 0],
  pvpData: {
    nl: 1,
    lv: encodeTagNum('lv', 0),
    exp: encodeTagNum('ex', 0),
    dwLv: encodeTagNum('dw', 1),
    lvGetedIndex: encodeTagNum('gi', -1),
    skill: [],
    skillHave: [2, 3, 4],
    skillSuip: { 1: encodeTagNum('sp', 30) },
    bd: [],
    bdHave: [2, 3, 4],
    bdSuip: { 1: encodeTagNum('sp', 30) },
    zs: [0, 0, 0, 0],
    bxTime: 0,
    lastStars: 0,
    guide: 1,
    activity: { win: counter(), playNum: counter() },
  },
  tiaozhan: { stage: ZERO, times: 0, guide: 1, buff: { cannon: ZERO, magic: ZERO } },
  zhanling: newSeason(now),
  pet: {
    id: -1,
    lv: ONE,
    exp: ZERO,
    havePets: [0],
    highSkill: false,
    skill: {},
    equip: {},
    todyBread: false,
    dp: ZERO,
  },
});

export const newRunes = (): StoneData => ({
  haveStone: stoneType.map((rune) => ({ id: Number(rune.id), lv: 0, num: 0, type: Number(rune.type) })),
  stoneUsed: [[-2, -2], [-2, -1, -1, -2], [-2, -3, -1, -2], [-2, -2, -2, -2], [-2, -2, -2, -2], [-2]],
});

export const newRecords = (now: number): Records => ({
  userData: newUser(now),
  gameSet: { b_audio: true, b_effect: true, b_sign: true },
  timeData: { lastDate: null, todyOpenTimes: 0, todyPlayTime: 0, away: 0, awayCharges: 0 },
  researchData: {
    research1: [{ id: 101, lv: ZERO }],
    research2: [{ id: 201, lv: ZERO }],
    research3: [],
    research4: researchType.map(() => ZERO),
  },
  stoneData: newRunes(),
  boxData: {
    mapBox: [],
    haveBoxType1: [{ lv: 1 }],
    haveBoxType2: [{ lv: 1 }, { lv: 1 }, { lv: 1 }, { lv: 1 }],
    haveBoxType3: [],
    talouData: { createTime: 0, lvUpTime: 0 },
  },
  questData: each(questNeedNum, (): [number, number] => [0, 0]),
  shareData: each(shareNeedNum, () => ({ num: 0, done: 0 })),
  mapPathData: null,
  insertAdData: { bannerCloseTime: 0, insertShowTimes: 0 },
  shenmiData: undefined,
  pvpRecord: undefined,
  version: 2,
});
