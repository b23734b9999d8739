import { increment } from '../../core/counters.ts';
import { decodeNum, encodeNum } from '../../core/encoding.ts';
import { QUEST_EXP, zhanlingQuest } from '../../data/battlePass.ts';
import { gainExp, isAdvanced, isMaxLevel, season } from './levels.ts';

export type PassQuest = keyof typeof zhanlingQuest;
export const PASS_QUESTS = Object.keys(zhanlingQuest) as PassQuest[];

/** Returns the counted units per displayed unit: online time is counted in seconds, but displayed in minutes. */
const unitOf = (quest: PassQuest): number => (quest === 'online' ? 60 : 1);

/** Returns how much experience the player can get from quests per day. */
export const dailyExpLimit = (): number => (isAdvanced() ? 8000 : 5000);
export const expLeftToday = (): number => Math.max(0, dailyExpLimit() - decodeNum(season().todyExp));

/** Returns the progress of a quest, and the experience for all completions that haven't been claimed. */
export function questState(quest: PassQuest): { progress: number; need: number; exp: number } {
  const { need } = zhanlingQuest[quest];
  const progress = Math.floor(decodeNum(season().quest[quest]) / unitOf(quest));
  return { progress, need, exp: QUEST_EXP * Math.floor(progress / need) };
}

export const hasClaimableQuest = (): boolean =>
  !isMaxLevel() && expLeftToday() > 0 && PASS_QUESTS.some((quest) => questState(quest).exp > 0);

/** Claims the experience of a quest, up to the daily limit. Returns the levels gained, or an error message. */
export function claimQuest(quest: PassQuest): { refusal: string } | { levels: number } {
  if (isMaxLevel()) return { refusal: '战令等级已满' };
  const left = expLeftToday();
  if (left === 0) return { refusal: '当日可获取经验已满' };
  const { need, exp } = questState(quest);
  if (exp === 0) return { refusal: '任务未达到要求' };
  const record = season();
  const gained = Math.min(exp, left);
  increment(record.quest, quest, (-exp / QUEST_EXP) * need * unitOf(quest));
  record.todyExp = encodeNum(decodeNum(record.todyExp) + gained);
  return { levels: gainExp(gained) };
}
