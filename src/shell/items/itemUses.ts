import type { GiftListOptions } from '../../contracts/shell.ts';
import { advancePass } from '../../core/battlePass.ts';
import { cannonId } from '../../core/cannonKinds.ts';
import { getChengPaoResult } from '../../core/cannonRules.ts';
import { pick, random } from '../../core/chance.ts';
import { spend } from '../../core/costs.ts';
import { lockedText } from '../../core/features.ts';
import { type Gain, grant } from '../../core/gains.ts';
import { drawFragments } from '../../core/matchFragments.ts';
import { resManager } from '../../core/resManager.ts';
import { tip } from '../../core/tip.ts';
import type { FeatureName } from '../../data/features.ts';
import { gold, item } from '../../data/gains.ts';
import { ITEM } from '../../data/itemIds.ts';
import { bookConfig } from '../../data/items.ts';
import { Main, PlayerInfo } from '../../singletons.ts';

export interface ItemUse {
  /** Number of pieces for one use. Without this the player chooses how many to use. */
  piecesPerUse?: number;
  /** All pieces are preselected. */
  all?: true;
  /** Feature that the player has to unlock first. Before that, the item would be wasted. */
  requires?: FeatureName;
  /** `use`, or the window that it opens, removes the items. Otherwise `useItem` removes them before it calls `use`. */
  spentByUse?: true;
  use(count: number): void;
}

const DAY = 24 * 3600;
/** Online time that opening books adds to the player's total, in seconds, for any number of books. */
const ONLINE_SECONDS = 10;

/* Random prizes. Several items can be opened at once, and equal prizes are added up. */

/** Returns how often each of the weights is drawn. */
function draw(weights: readonly number[], times: number): number[] {
  const drawn = weights.map(() => 0);
  for (let i = 0; i < times; i++) drawn[pick(weights)]++;
  return drawn;
}

/** Returns the sum of random whole numbers from `min` to `max`. */
function roll(min: number, max: number, times: number): number {
  let sum = 0;
  for (let i = 0; i < times; i++) sum += min + Math.floor(random() * (max - min + 1));
  return sum;
}

const FESTIVAL_PRIZES: readonly { weight: number; prize(times: number): Gain }[] = [
  { weight: 0.5, prize: (times) => item(ITEM.heart, times) },
  { weight: 15, prize: (times) => item(ITEM.relicCrystal, times) },
  { weight: 10, prize: (times) => item(ITEM.fineBread, times) },
  { weight: 35, prize: (times) => gold(50 * times) },
  { weight: 20, prize: (times) => item(ITEM.runeTicket, 5 * times) },
  { weight: 19.5, prize: (times) => item(ITEM.cannonTicket, 3 * times) },
];

function openGifts(count: number): void {
  const weights = FESTIVAL_PRIZES.map(({ weight }) => weight);
  Main.doGiftItem(draw(weights, count).flatMap((times, at) => (times ? FESTIVAL_PRIZES[at].prize(times) : [])));
}

function openBooks(count: number): void {
  PlayerInfo.userData.achievement.onLine += ONLINE_SECONDS;
  const kinds = draw(Array(bookConfig.length).fill(1), count);
  Main.doGiftItem(kinds.flatMap((num, kind) => (num ? { kind: 'item', id: ITEM.book, num, lv: `a${kind}` } : [])));
}

/** Explains that surplus fragments have become diamonds. These are the last gain of the list. */
function surplusTexts(gains: readonly Gain[]): GiftListOptions {
  const surplus = gains.at(-1);
  if (surplus?.kind !== 'diamond') return {};
  const exchanged = `兑换成${surplus.num}钻石`;
  if (gains.length === 1) return { note: `技能和科技已集齐，${exchanged}` };
  return { title: '碎片已经全部集齐！', note: `多余的碎片${exchanged}` };
}

/** Grants fragments at once, and shows them when their pictures have been loaded. */
function openFragments(count: number): void {
  const gains = drawFragments(count);
  grant(gains);
  resManager.loadRes('matchSigns', () => Main.open('getGiftItem', gains, { named: true, ...surplusTexts(gains) }));
}

function doubleGold(days: number): void {
  const { userData } = PlayerInfo;
  const left = userData.doubleMoney ?? 0;
  userData.doubleMoney = left + days * DAY;
  PlayerInfo.saveUserData('userData');
  tip(left > 0 ? `双倍金币时长增加${days}天` : '双倍金币已开启！');
}

/** Describes a chest with a random number of coins for the battle pass. */
const coinChest = (min: number, max: number): ItemUse => ({
  use: (count) => Main.showGetMoney(grant([item(ITEM.passCoin, roll(min, max, count))])),
});

/** Describes a token that becomes a random god (1) or demon (2). */
const token = (type: 1 | 2): ItemUse => ({
  piecesPerUse: 1,
  use: () =>
    Main.doGiftItem([{ kind: 'cannon', id: cannonId(type, getChengPaoResult(type)), num: 1, star: 5 }], {
      title: '兑换成功',
    }),
});

/** Items that can be used, and what they do. */
export const ITEM_USES: Readonly<Record<number, ItemUse>> = {
  [ITEM.doubleGold]: { use: doubleGold },
  [ITEM.heart]: { piecesPerUse: 99, spentByUse: true, use: () => Main.open('tokenChoice') },
  [ITEM.passCard]: {
    piecesPerUse: 1,
    requires: 'battlePass',
    spentByUse: true,
    use: () => tip(advancePass() ? '进阶战令解锁成功' : '当前周期已解锁，无法使用'),
  },
  [ITEM.godToken]: token(1),
  [ITEM.demonToken]: token(2),
  [ITEM.matchFragment]: { all: true, use: openFragments },
  [ITEM.festivalGift]: { all: true, use: openGifts },
  [ITEM.scrollPiece]: { piecesPerUse: 99, use: () => Main.doGiftItem([item(ITEM.scroll, 1)]) },
  [ITEM.randomBook]: { all: true, use: openBooks },
  [ITEM.goldChest]: { use: (count) => Main.showGetMoney(grant([gold(roll(10, 50, count))])) },
  [ITEM.silverPassChest]: coinChest(1, 5),
  [ITEM.goldPassChest]: coinChest(5, 10),
};

export function useItem(id: number, count: number): void {
  const { spentByUse, requires, use } = ITEM_USES[id];
  const locked = requires && lockedText(requires);
  if (locked) tip(locked);
  else if (spentByUse || spend({ kind: 'item', id, num: count })) {
    use(count);
    Main.netSaveData(true);
  } else tip('使用数量不能大于库存数量');
}
