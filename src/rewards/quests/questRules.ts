import type { CountedAction } from '../../contracts/global.ts';
import { decodeNum, encodeNum } from '../../core/encoding.ts';
import { doubledOnBonusDays, type Gain, mergeGains } from '../../core/gains.ts';
import { claimReward, type RewardList } from '../../core/rewardList.ts';
import { questNeedNum } from '../../data/quests.ts';
import { boxsMap, PlayerInfo } from '../../singletons.ts';

/** Quests in the order of the popup. Sign-ins, videos and stages are counted too, but have no row. */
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

const stateOf = (at: number) => PlayerInfo.questData[QUESTS[at]] ?? [0, 0];

/** Numbers of quests in a day that permanently increase all damage. */
export const TIERS = [
  { quests: 3, bonus: 0.01 },
  { quests: 5, bonus: 0.01 },
  { quests: 7, bonus: 0.01 },
  { quests: 10, bonus: 0.02 },
  { quests: 13, bonus: 0.05 },
] as const;

/** The daily quests. Each can be claimed once a day. */
export const quests: RewardList = {
  size: QUESTS.length,
  title: (at) => questNeedNum[QUESTS[at]].desc,
  gifts: (at) => [doubledOnBonusDays(questNeedNum[QUESTS[at]].gain)],
  state(at) {
    const [done, claimed] = stateOf(at);
    if (claimed) return 'claimed';
    return done >= questNeedNum[QUESTS[at]].need ? 'claimable' : 'disabled';
  },
  progress(at) {
    // Online time is counted in seconds, but shown in minutes.
    const unit = QUESTS[at] === 'onLine' ? 60 : 1;
    return [Math.floor(stateOf(at)[0] / unit), questNeedNum[QUESTS[at]].need / unit];
  },
  markClaimed(at) {
    PlayerInfo.questData[QUESTS[at]][1] = 1;
    PlayerInfo.saveUserData('questData');
    countClaimed();
  },
};

/** Counts a claimed quest, and adds the damage bonus when a tier is reached. */
export function countClaimed(): void {
  const { userData } = PlayerInfo;
  userData.toadyQuestTimes++;
  PlayerInfo.saveUserData('userData');
  const tier = TIERS.find(({ quests }) => quests === userData.toadyQuestTimes);
  if (!tier) return;
  userData.questBuff = encodeNum(Math.round(100 * (decodeNum(userData.questBuff) + tier.bonus)) / 100);
  boxsMap.updateStoneOrResearchBuff();
}

/** Display order of the rewards. */
const ORDER: readonly Gain['kind'][] = ['diamond', 'gem', 'gold', 'item'];

/** Claims all finished quests and returns the rewards, with equal ones combined. */
export const takeAll = (): Gain[] =>
  mergeGains(QUESTS.flatMap((_, at) => claimReward(quests, at))).sort(
    (a, b) => ORDER.indexOf(a.kind) - ORDER.indexOf(b.kind),
  );

export function newDay(): void {
  const { userData, questData } = PlayerInfo;
  userData.toadyQuestTimes = 0;
  for (const key of Object.keys(questData)) if (key !== 'xsData') questData[key] = [0, 0];
}
