import { diamonds, gems, gold, item } from './gains.ts';
import { ITEM } from './itemIds.ts';

/** Daily quests, by the action that they count. */
export const questNeedNum = {
  sign: { need: 1, gain: diamonds(20), desc: '签到成功' },
  addBoxNum: { need: 50, gain: gold(20), desc: '打造炮台50次' },
  buyMoney: { need: 1, gain: diamonds(10), desc: '兑换1次金币' },
  changPao: { need: 1, gain: diamonds(20), desc: '重铸1次炮台' },
  composeNum: { need: 50, gain: gold(20), desc: '合成炮台50次' },
  composeStarPao: { need: 1, gain: diamonds(50), desc: '合成出1个星级炮' },
  costDiamond: { need: 500, gain: item(ITEM.bread), desc: '消耗钻石500' },
  costGem: { need: 5000, gain: gems(500), desc: '消耗水晶5000' },
  doubleDamage: { need: 1, gain: gold(20), desc: '开启1次双倍伤害' },
  fastAdd: { need: 1, gain: gold(20), desc: '开启1次加速打造' },
  killNum: { need: 500, gain: item(ITEM.bread), desc: '击杀500个敌人' },
  lookAdNum: { need: 5, gain: diamonds(50), desc: '观看视频5次' },
  lvUpPao: { need: 100, gain: diamonds(20), desc: '升级炮台100次' },
  /** In seconds. */
  onLine: { need: 3600, gain: gold(20), desc: '在线60分钟' },
  rankGetMoneyNum: { need: 1, gain: diamonds(10), desc: '排行俸禄领取1次' },
  pvpPlay: { need: 3, gain: item(ITEM.matchFragment, 3), desc: '完成对战对局3次' },
  stageUpNum: { need: 10, gain: gold(20), desc: '前进10次关卡' },
} as const;

/** Goals for invited friends: their number (s), and how many of them have passed stage 50, 100 or 300 (t). */
export const shareNeedNum = {
  s1: { need: 1, star: 1, desc: '成功邀请1名好友' },
  s2: { need: 2, star: 1, desc: '成功邀请2名好友' },
  s3: { need: 3, star: 1, desc: '成功邀请3名好友' },
  s4: { need: 4, star: 1, desc: '成功邀请4名好友' },
  s5: { need: 5, star: 1, desc: '成功邀请5名好友' },
  s10: { need: 10, star: 2, desc: '成功邀请10名好友' },
  s20: { need: 20, star: 3, desc: '成功邀请20名好友' },
  t50_1: { need: 1, gain: diamonds(50), desc: '1名好友突破50关' },
  t50_2: { need: 2, gain: diamonds(100), desc: '2名好友突破50关' },
  t50_3: { need: 3, gain: diamonds(200), desc: '3名好友突破50关' },
  t100_1: { need: 1, gain: diamonds(100), desc: '1名好友突破100关' },
  t100_2: { need: 2, gain: diamonds(200), desc: '2名好友突破100关' },
  t100_3: { need: 3, gain: diamonds(300), desc: '3名好友突破100关' },
  t300_1: { need: 1, gain: diamonds(150), desc: '1名好友突破300关' },
  t300_2: { need: 2, gain: diamonds(300), desc: '2名好友突破300关' },
  t300_3: { need: 3, gain: diamonds(500), desc: '3名好友突破300关' },
} as const;
