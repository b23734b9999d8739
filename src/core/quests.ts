import type { CountedAction } from '../contracts/global.ts';
import { game, PlayerInfo } from '../singletons.ts';
import { increment } from './counters.ts';
import type { B64Num } from './encoding.ts';
import { isOpen } from './features.ts';
import type { EventRecord, SeasonRecord } from './records.ts';

/** Counters that an action increases besides its daily quest. */
interface Links {
  /** Counter of the battle pass. */
  pass?: keyof SeasonRecord['quest'];
  /** Counter of an event. */
  event?: keyof EventRecord;
  /** Lifetime counter of an achievement. */
  track?: 'ad' | 'diamond' | 'add';
  /** The counters above grow by the amount. Without this they always grow by one. */
  byAmount?: true;
  /** The action has no daily quest. */
  linksOnly?: true;
  /** Counts seconds. The clock takes care of saving them. */
  time?: true;
}

const LINKS: Record<CountedAction, Links> = {
  addBoxNum: {},
  buyMoney: {},
  changPao: {},
  chuizi: {},
  composeNum: { pass: 'compose', track: 'add' },
  composeStarPao: { event: 'composeStar' },
  costDiamond: { event: 'costDiamond', track: 'diamond', byAmount: true },
  costGem: {},
  doubleDamage: {},
  fastAdd: {},
  killNum: { pass: 'kill', event: 'killMonster' },
  lookAdNum: { track: 'ad', linksOnly: true },
  lvUpPao: { pass: 'lvUp', byAmount: true },
  onLine: { pass: 'online', event: 'dayOnLine', time: true },
  pvpPlay: {},
  rainbow: { pass: 'rainbow', linksOnly: true },
  rankGetMoneyNum: { event: 'fenglu' },
  shenmi: {},
  sign: { event: 'sign' },
  sltPlay: {},
  stageUpNum: { pass: 'stage', linksOnly: true },
  ufo: { event: 'ufo', linksOnly: true },
  xingyunwu: {},
  youli: {},
  zhuanpan: {},
};

/** Counts an action for its daily quest and for everything linked to it. */
export function addQuestNum(key: CountedAction, amount?: number): void {
  const { userData, questData } = PlayerInfo;
  const { pass, event, track, byAmount, linksOnly, time } = LINKS[key];
  const count = amount || 1;
  const linked = byAmount ? count : 1;

  if (pass && isOpen('battlePass')) increment(userData.zhanling.quest, pass, linked);
  // `dayOnLine` stores its count at index 0. All other events store their version there and the count at index 1.
  const progress = event && (userData.activity[event] as Record<number, B64Num> | undefined);
  if (progress) increment(progress, event === 'dayOnLine' ? 0 : 1, linked);
  if (track) increment(userData.achievement, track, linked);
  if (key === 'lookAdNum') {
    userData.todyAdTimes++;
    userData.adForZhanling = (userData.adForZhanling ?? 0) + 1;
    game.updateCreazy();
  }
  if (!time && (pass || event || track)) PlayerInfo.saveUserData('userData');

  if (linksOnly) return;
  questData[key] ??= [0, 0];
  questData[key][0] += count;
  if (!time) PlayerInfo.saveUserData('questData');
}
