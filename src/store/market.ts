import type { VideoPlace } from '../contracts/services.ts';
import type { Goods } from '../contracts/store.ts';
import { channelPrice } from '../core/channelPrice.ts';
import { getStoreMoneyBaseNum } from '../core/economy.ts';
import { shownBestStage } from '../core/features.ts';
import { grant } from '../core/gains.ts';
import { NumMath } from '../core/numMath.ts';
import { addQuestNum } from '../core/quests.ts';
import { tip } from '../core/tip.ts';
import { FEATURES } from '../data/features.ts';
import { ITEM } from '../data/itemIds.ts';
import { channel } from '../host/channel.ts';
import { Global, Main, PlayerInfo } from '../singletons.ts';
import { lookOf } from '../ui/gainLook.ts';
import { hex } from '../ui/style.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { marketLayout, PACK_PICTURES } from './marketLayout.ts';
import type { OfferCard } from './offerCard.ts';
import type { OfferGrid } from './offerGrid.ts';
import { diamondPack } from './orders/diamonds.ts';
import { orderContents } from './orders/orderContents.ts';
import type { Section } from './section.ts';
import { sellForMoney } from './sellForMoney.ts';
import type { StorePage } from './storeTabs.ts';

const BONUS_COLOUR = hex(0x2f8a2b);

/** Prices in diamonds, and what they buy. The value of a unit of gold grows with the stage. */
const DIAMOND_OFFERS = [
  { price: 20, gold: 10, gems: 200 },
  { price: 100, gold: 60, gems: 1000 },
  { price: 500, gold: 360, gems: 5000 },
] as const;
/** Number of videos per day that bring points. */
export const DAILY_POINT_VIDEOS = 5;

/** Returns the picture of the pack at this position of its section. */
const pictureOf = (goods: keyof typeof PACK_PICTURES, at: number): string =>
  `pack/${goods}-${PACK_PICTURES[goods][at]}`;

function sellGold(card: OfferCard, at: number): void {
  const { price, gold } = DIAMOND_OFFERS[at];
  const amount = () => NumMath.multi(getStoreMoneyBaseNum(), gold);
  watchRecords(
    card,
    () => `x${NumMath.numToString(amount())}`,
    (title) => card.show({ title, picture: pictureOf('gold', at) }),
  );
  card.button.sell({ kind: 'diamond', num: price }, () => {
    addQuestNum('buyMoney');
    Main.showGetMoney(grant([{ kind: 'gold', num: amount() }]));
  });
}

function sellGems(card: OfferCard, at: number): void {
  const { price, gems } = DIAMOND_OFFERS[at];
  card.show({ title: `x${gems}`, picture: pictureOf('gem', at) });
  card.button.sell({ kind: 'diamond', num: price }, () => Main.showGetMoney(grant([{ kind: 'gem', num: gems }])));
}

/** An offer that costs a video and is limited to a number of times a day. */
interface VideoOffer {
  place: VideoPlace;
  title: string;
  picture: string;
  /** Returns how often the player can still get it today. */
  left(): number;
  /** Returns how often the player can get it in a day. */
  limit(): number;
  /** Grants it after the video. */
  claim(): void;
}

const VIDEO_OFFERS: readonly VideoOffer[] = [
  {
    place: 'storeDiamond',
    title: '100钻石',
    picture: 'pack/diamond-2',
    left: () => PlayerInfo.userData.adDiamondTime,
    limit: () => PlayerInfo.userData.adDiamondMaxTime,
    claim() {
      const { userData } = PlayerInfo;
      const left = --userData.adDiamondTime;
      // Players who use up the daily limit get one more from the next day on.
      if (left === 0) userData.adDiamondMaxTime++;
      Main.showGetMoney(grant([{ kind: 'diamond', num: 100 }]), {
        note: `今日剩余${left}次，开满后明日上限+1`,
        taken: () => left === 0 && tip('明日领取上限+1'),
      });
    },
  },
  {
    place: 'storeJifen',
    title: '2活动积分',
    picture: pictureOf('point', 0),
    left: () => PlayerInfo.userData.adJifenTime ?? DAILY_POINT_VIDEOS,
    limit: () => DAILY_POINT_VIDEOS,
    claim() {
      const { userData } = PlayerInfo;
      userData.adJifenTime = (userData.adJifenTime ?? DAILY_POINT_VIDEOS) - 1;
      Main.showGetMoney(grant([{ kind: 'item', id: ITEM.points, num: 2 }]));
    },
  },
];

function sellForVideo(card: OfferCard, { place, title, picture, left, limit, claim }: VideoOffer): void {
  watchRecords(
    card,
    () => `${left()}/${limit()}`,
    (count) => {
      card.show({ title, picture, note: `今日剩余次数${count}` });
      if (left() > 0) card.button.sellForVideo(() => left() > 0 && claim(), { place, text: '免费领取' });
      else {
        card.button.showPrice('unavailable', '明日再来');
        card.button.tapped = () => tip('今日次数已用完');
      }
    },
  );
}

/* Sold for money */

/** Prices in yuan, cheapest first. */
const PRICES = {
  diamond: [1, 6, 12, 45, 68, 118, 198, 348, 648],
  point: [45, 118, 198, 348, 648],
  fragment: [30, 118, 648],
  exp: [30, 68, 328],
} as const;

const priceOf = (pack: keyof typeof PRICES, at: number): number => channelPrice(PRICES[pack][at]);

function sellDiamonds(card: OfferCard, at: number): void {
  const yuan = priceOf('diamond', at);
  watchRecords(
    card,
    () => diamondPack(yuan).more,
    (more) => {
      const { num, isFirst } = diamondPack(yuan);
      card.show({
        title: more > 0 ? `${num}<color=${BONUS_COLOUR}>+${more}</color>` : String(num),
        picture: pictureOf('diamond', at),
      });
      card.showTag(isFirst ? '首充' : '', 'first');
    },
  );
  sellForMoney(card.button, 'diamonds', yuan);
}

function sellPacks(
  { content }: Section<OfferGrid>,
  pack: 'point' | 'fragment' | 'exp',
  goods: Goods,
  titleOf: (count?: number | string) => string,
): void {
  for (const [at, card] of content.cards.entries()) {
    const yuan = priceOf(pack, at);
    const { count } = lookOf(orderContents({ goods, yuan }).gives[0]);
    card.show({ title: titleOf(count), picture: pictureOf(pack, at) });
    sellForMoney(card.button, goods, yuan);
  }
}

/** The resource market: gold, gems, diamonds and other resources in packs. */
export const marketTab: StorePage = {
  make(height) {
    const { node, parts, sections } = marketLayout(height);
    const { videos, diamonds, exps, golds, gems, points, matchFragments } = sections;
    golds.content.cards.forEach(sellGold);
    gems.content.cards.forEach(sellGems);
    videos.active = !Global.payGame;
    for (const [at, card] of videos.cards.entries()) sellForVideo(card, VIDEO_OFFERS[at]);
    const sellsForMoney = Global.payGame && !Global.cantPay;
    for (const section of [diamonds, points, matchFragments]) section.active = sellsForMoney;
    if (sellsForMoney) {
      diamonds.content.cards.forEach(sellDiamonds);
      diamonds.content.cards[PRICES.diamond.indexOf(1)].active = channel.tinyPack;
      diamonds.content.cards[PRICES.diamond.indexOf(12)].active = channel.smallPack;
      sellPacks(points, 'point', 'points', (count) => `${count}积分`);
      sellPacks(matchFragments, 'fragment', 'fragments', (count) => `随机碎片x${count}`);
      sellPacks(exps, 'exp', 'experience', (count) => `对战经验x${count}`);
    }
    // Players who haven't unlocked matches can't use match experience.
    const sellsExperience = () => sellsForMoney && shownBestStage() > FEATURES.matches.from;
    const arrange = () => {
      exps.active = sellsExperience();
      parts.market.arrange();
    };
    arrange();
    watchRecords(node, sellsExperience, arrange);
    for (const grid of [videos, golds.content, gems.content]) grid.showOneByOne(false);
    return node;
  },
  hasRedDot: () => !Global.payGame && VIDEO_OFFERS.some(({ left }) => left() > 0),
};
