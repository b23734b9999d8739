import type { CountedAction } from '../../contracts/global.ts';
import { decodeNum, encodeNum } from '../../core/encoding.ts';
import { type Gain, together } from '../../core/gains.ts';
import { questNeedNum } from '../../data/quests.ts';
import { boxsMap, PlayerInfo } from '../../singletons.ts';

/** In the order of the popup. Signing in, videos and stages are counted, but have no row. */
export const QUESTS = [
  'addBoxNum',
  'composeNum',
  'killNum',
  'rankGetMoneyNum',
  'onLine',
  'lvUpPao',
  'costDiamond',
  'costGem',
  'buyMoney',
  'doubleDamage',
  'fastAdd',
  'changPao',
  'composeStarPao',
  'pvpPlay',
] as const satisfies CountedAction[];
export type Quest = (typeof QUESTS)[number];

/** So many quests in a day add so much to all damage, for good. */
export const TIERS = [
  { quests: 3, bonus: 0.01 },
  { quests: 5, bonus: 0.01 },
  { quests: 7, bonus: 0.01 },
  { quests: 10, bonus: 0.02 },
  { quests: 13, bonus: 0.05 },
] as const;

export interface QuestState {
  progress: number;
  need: number;
  /** Done and not yet claimed. */
  waits: boolean;
  claimed: boolean;
}

export function questState(quest: Quest): QuestState {
  const [progress, claimed] = PlayerInfo.questData[quest] ?? [0, 0];
  const { need } = questNeedNum[quest];
  return { progress, need, waits: progress >= need && !claimed, claimed: claimed > 0 };
}

export const waitingQuests = (): Quest[] => QUESTS.filter((quest) => questState(quest).waits);

export const rewardOf = (quest: Quest): Gain => questNeedNum[quest].gain;

/** Counts what was claimed today, and pays each tier when it is crossed. */
export function countClaimed(count = 1): void {
  const { userData } = PlayerInfo;
  const before = userData.toadyQuestTimes;
  userData.toadyQuestTimes += count;
  PlayerInfo.saveUserData('userData');
  const crossed = TIERS.filter(({ quests }) => before < quests && userData.toadyQuestTimes >= quests);
  if (crossed.length === 0) return;
  const bonus = decodeNum(userData.questBuff) + crossed.reduce((sum, tier) => sum + tier.bonus, 0);
  userData.questBuff = encodeNum(Math.round(100 * bonus) / 100);
  boxsMap.updateStoneOrResearchBuff();
}

/** As a list of them is told. */
const ORDER: readonly Gain['kind'][] = ['diamond', 'gem', 'gold', 'item'];

/** Marks those that wait as claimed and tells what they pay, equal things as one. Who calls it hands that out. */
export function claim(quests: readonly Quest[]): Gain[] {
  const waiting = quests.filter((quest) => questState(quest).waits);
  for (const quest of waiting) PlayerInfo.questData[quest][1] = 1;
  PlayerInfo.saveUserData('questData');
  countClaimed(waiting.length);
  return together(waiting.map(rewardOf)).sort((a, b) => ORDER.indexOf(a.kind) - ORDER.indexOf(b.kind));
}

export function newDay(): void {
  const { userData, questData } = PlayerInfo;
  userData.toadyQuestTimes = 0;
  for (const key of Object.keys(questData)) if (key !== 'xsData') questData[key] = [0, 0];
}
