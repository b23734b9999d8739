import type { CountedAction } from '../../contracts/global.ts';
import { decodeNum, encodeNum } from '../../core/encoding.ts';
import { festive, type Gain, together } from '../../core/gains.ts';
import { type Ladder, take } from '../../core/ladder.ts';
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

const stateOf = (at: number) => PlayerInfo.questData[QUESTS[at]] ?? [0, 0];

/** So many quests in a day add so much to all damage, for good. */
export const TIERS = [
  { quests: 3, bonus: 0.01 },
  { quests: 5, bonus: 0.01 },
  { quests: 7, bonus: 0.01 },
  { quests: 10, bonus: 0.02 },
  { quests: 13, bonus: 0.05 },
] as const;

/** Each pays once a day. */
export const quests: Ladder = {
  size: QUESTS.length,
  title: (at) => questNeedNum[QUESTS[at]].desc,
  gifts: (at) => [festive(questNeedNum[QUESTS[at]].gain)],
  stand(at) {
    const [done, claimed] = stateOf(at);
    if (claimed) return 'taken';
    return done >= questNeedNum[QUESTS[at]].need ? 'take' : 'ahead';
  },
  progress(at) {
    // Counted in seconds, told in minutes.
    const unit = QUESTS[at] === 'onLine' ? 60 : 1;
    return [Math.floor(stateOf(at)[0] / unit), questNeedNum[QUESTS[at]].need / unit];
  },
  mark(at) {
    PlayerInfo.questData[QUESTS[at]][1] = 1;
    PlayerInfo.saveUserData('questData');
    countClaimed();
  },
};

/** Counts one more that was claimed today, and pays a tier when it is reached. */
export function countClaimed(): void {
  const { userData } = PlayerInfo;
  userData.toadyQuestTimes++;
  PlayerInfo.saveUserData('userData');
  const tier = TIERS.find(({ quests }) => quests === userData.toadyQuestTimes);
  if (!tier) return;
  userData.questBuff = encodeNum(Math.round(100 * (decodeNum(userData.questBuff) + tier.bonus)) / 100);
  boxsMap.updateStoneOrResearchBuff();
}

/** As a list of them is told. */
const ORDER: readonly Gain['kind'][] = ['diamond', 'gem', 'gold', 'item'];

/** Takes all that wait, equal things as one. */
export const takeAll = (): Gain[] =>
  together(QUESTS.flatMap((_, at) => take(quests, at))).sort((a, b) => ORDER.indexOf(a.kind) - ORDER.indexOf(b.kind));

export function newDay(): void {
  const { userData, questData } = PlayerInfo;
  userData.toadyQuestTimes = 0;
  for (const key of Object.keys(questData)) if (key !== 'xsData') questData[key] = [0, 0];
}
