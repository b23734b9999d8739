import { pick } from '../../core/chance.ts';
import { canPay, spend } from '../../core/costs.ts';
import { increment } from '../../core/counters.ts';
import { type Gain, grant, mergeGains } from '../../core/gains.ts';
import { matchLevel, maxMatchLevel } from '../../core/matchLevel.ts';
import { diamonds, gold, item } from '../../data/gains.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import { freeDraws, points, stonesRecord } from './stonesRules.ts';

interface TarotCard {
  name: string;
  /** Probability in percent. The same values are used for drawing and for the displayed odds. */
  chance: number;
  gain(): Gain;
}

export const tarotCards: readonly TarotCard[] = [
  { name: '专属石x1', chance: 30, gain: () => item(ITEM.exclusiveStone) },
  { name: '随机对战碎片x1', chance: 20, gain: () => item(ITEM.matchFragment) },
  {
    name: '对战经验x5',
    chance: 20,
    // Experience is useless at the highest match level, so the player gets diamonds instead.
    gain: () => (matchLevel() < maxMatchLevel() ? item(ITEM.matchExperience, 5) : diamonds(100)),
  },
  { name: '宠物金丹x1', chance: 10, gain: () => item(ITEM.goldenPill) },
  { name: '魔王邀请函x2', chance: 10, gain: () => item(ITEM.invitation, 2) },
  { name: '大量金币', chance: 10, gain: () => gold(150) },
];

export type Draws = 1 | 10;

/** Online time that a draw adds to the player's total, in seconds. */
const ONLINE_SECONDS = { 1: 30, 10: 120 } as const;

const priceOf = (draws: Draws) => points(10 * draws);

export const isFree = (draws: Draws): boolean => freeDraws() >= draws;
export const canDraw = (draws: Draws): boolean => isFree(draws) || canPay(priceOf(draws));

export interface DrawResult {
  /** Index of the last drawn card in `tarotCards`. */
  card: number;
  gains: Gain[];
  /** Whether the match experience has raised the player's match level. */
  levelUp: boolean;
}

/** Pays with free draws or else with points, and grants the prizes. Returns undefined if the player has neither. */
export function draw(draws: Draws): DrawResult | undefined {
  const event = stonesRecord();
  if (!event || !canDraw(draws)) return undefined;
  if (isFree(draws)) increment(event, 'free', -draws);
  else spend(priceOf(draws));
  const prizes = tarotCards.map(({ gain }) => gain());
  const drawn = Array.from({ length: draws }, () => pick(tarotCards.map(({ chance }) => chance)));
  const level = matchLevel();
  const gains = grant(mergeGains(drawn.map((card) => prizes[card])));
  PlayerInfo.userData.achievement.onLine += ONLINE_SECONDS[draws];
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
  return { card: drawn[draws - 1], gains, levelUp: matchLevel() > level };
}
