import { itemCount } from '../../core/bag.ts';
import { checkConnect } from '../../core/connection.ts';
import { canPay } from '../../core/costs.ts';
import { decodeNum } from '../../core/encoding.ts';
import { isOpen } from '../../core/features.ts';
import type { Gain } from '../../core/gains.ts';
import { packSecondsLeft } from '../../core/giftPacks.ts';
import { isRecord } from '../../core/shape.ts';
import { tip } from '../../core/tip.ts';
import { openingText } from '../../data/features.ts';
import { ITEM } from '../../data/itemIds.ts';
import { FRAGMENT_VIDEOS, type LuckyPrize, luckyPrizes } from '../../data/luckyHouse.ts';
import { GameAudio, Global, Main, PlayerInfo } from '../../singletons.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import { lookOf } from '../../ui/gainLook.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import type { CellContent, Grade } from '../../ui/itemCell.ts';
import { setUpPackButton } from '../../ui/packButton.ts';
import { onTap } from '../../ui/tap.ts';
import { watchVideo } from '../../ui/video.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import {
  claimDailyTickets,
  costOf,
  draw,
  drawForVideo,
  type LuckyTab,
  prizesFor,
  type Times,
  videoRefusal,
  videosLeft,
} from './luckyDraws.ts';
import { LuckyHouseAnimation } from './luckyHouseAnimation.ts';
import { arrangeLucky, LUCKY_TABS, type LuckyParts, luckyLayout, prizeRow } from './luckyLayout.ts';

const TABS = Object.keys(LUCKY_TABS) as LuckyTab[];

/** Pet level that unlocks the draws for relic crystals. */
const PET_LEVEL = 60;

/** Returns the higher level of the player's two pets. */
function petLevel(): number {
  const { lv, tempPet } = PlayerInfo.userData.pet;
  return Math.max(decodeNum(lv), isRecord(tempPet) ? decodeNum(tempPet.lv as string) : 0);
}

/** Returns the reason why a tab is locked. */
function lockOf(tab: LuckyTab): string | undefined {
  if (tab === 'shenqi' && petLevel() < PET_LEVEL && !Global.test) return `宠物等级未达到${PET_LEVEL}级`;
  if (tab === 'pvp' && !isOpen('matches')) return `对战模式在${openingText('matches')}`;
  return undefined;
}

/** Returns whether draws on this tab cost a video instead of points, as in the video edition. */
const costsVideo = (tab: LuckyTab): boolean => tab === 'pvp' && !Global.payGame;

function remainingText(tab: LuckyTab): string {
  if (costsVideo(tab)) return `今日剩余${Math.max(0, videosLeft())}/${FRAGMENT_VIDEOS}次`;
  if (tab === 'chengPao') return `今日剩余${PlayerInfo.userData.todyZhanbu}/${Global.zhanbulimit}次`;
  if (tab === 'choujiangquan') return `抽奖券剩余${itemCount(ITEM.luckyTicket)}张`;
  return tab === 'pvp' ? `剩余${itemCount(ITEM.points)}` : `剩余${itemCount(ITEM.relicTicket)}个`;
}

/* Preview of the prizes */

/** Returns the colour grade for a probability in percent: 2 for rare prizes, 0 for common ones. */
function gradeOf(share: number): Grade {
  if (share < 1) return 2;
  return share < 10 ? 1 : 0;
}

const previewOf = ({ id, num, share }: LuckyPrize): CellContent & { grade: Grade } => {
  const { picture, grade = 0 } = lookOf({ kind: 'item', id, num });
  return { picture, grade: Math.max(grade, gradeOf(share)) as Grade, count: num > 1 ? num : '' };
};

/** Sorts prizes by grade, best first. */
const bestFirst = (prizes: readonly LuckyPrize[]): LuckyPrize[] =>
  [...prizes].sort((a, b) => previewOf(b).grade - previewOf(a).grade || a.share - b.share);

/** Returns the prizes to preview. For fragments these are only examples. */
function previewsOf(tab: LuckyTab): CellContent[] {
  if (tab !== 'pvp') return bestFirst(prizesFor(tab).filter(({ share }) => share > 0)).map(previewOf);
  return [8005, 9006, 8017, 9010, 8022, 9014].map((id) => previewOf({ id, num: 1, share: 100 }));
}

/** Returns the picture of the best prize. */
function bestPicture(tab: LuckyTab, gains: readonly Gain[]): string {
  const order = tab === 'pvp' ? [] : bestFirst(luckyPrizes[tab]);
  const best = order.find(({ id }) => gains.some((gain) => gain.kind === 'item' && gain.id === id));
  return lookOf(best ? { kind: 'item', ...best } : gains[0]).picture!;
}

/* The window */

function showPrices({ one, ten, oneCost, tenCost, oneDraw, tenDraw, leftLb }: LuckyParts, tab: LuckyTab): void {
  const forVideo = costsVideo(tab);
  leftLb.text = remainingText(tab);
  tenDraw.active = !forVideo;
  oneCost.active = !forVideo;
  oneDraw.x = forVideo ? 0 : -tenDraw.x;
  one.colour = forVideo ? 'yellow' : 'green';
  one.icon = forVideo ? 'icon/video' : '';
  one.text = forVideo ? '抽1个' : '抽1次';
  ten.text = '抽10次';
  for (const [label, times] of [
    [oneCost, 1],
    [tenCost, 10],
  ] as const) {
    const cost = costOf(tab, times);
    label.icon = cost.kind === 'item' ? `item/${cost.id}` : 'icon/diamond';
    label.text = String(cost.num);
    label.unaffordable = !canPay(cost);
  }
}

/** Grants the free tickets on the first visit of the day. The pay edition has none. */
function grantDailyTickets(): void {
  const tickets = Global.payGame ? 0 : claimDailyTickets();
  if (tickets > 0) tip(`今日获得${tickets}张抽奖券`, { timeScale: 2 });
}

const housePicture = (tab: LuckyTab): string => `mode/house-${LUCKY_TABS[tab].house}`;

/** Opens the popup with the prizes of a draw. */
function openPrizes(tab: LuckyTab, gains: readonly Gain[]): void {
  // Players who already have all fragments get diamonds instead.
  const diamonds = gains.find((gain) => gain.kind === 'diamond');
  Main.open('getGiftItem', gains, {
    title: '恭喜获得',
    prize: housePicture(tab),
    ...(tab !== 'shenqi' && { named: true }),
    ...(diamonds && { note: `碎片已经全部集齐！多余的碎片兑换成${diamonds.num}钻石` }),
    closed: () => tip(tab === 'pvp' ? '碎片已收录，快去试试合成吧！' : '道具已放入背包'),
  });
}

/** Returns the tab that the lucky house opens with: the one for tickets if the player has any. */
const firstTab = (): LuckyTab => (itemCount(ITEM.luckyTicket) > 0 ? 'choujiangquan' : 'chengPao');

/** The tabs of the lucky house, and the draws on the current tab. */
class LuckyHouse {
  tab = firstTab();
  readonly #window: GameWindow;
  readonly #parts: LuckyParts;
  readonly #animation: LuckyHouseAnimation;

  constructor(window: GameWindow, parts: LuckyParts) {
    this.#window = window;
    this.#parts = parts;
    this.#animation = new LuckyHouseAnimation(parts);
    this.#turnTo(this.tab);
    parts.tabs.mark(TABS.indexOf(this.tab));
    parts.house.picture = housePicture(this.tab);
  }

  /** Opens the tab that the player has tapped. Returns false if it is locked or already open. */
  choose(tab: LuckyTab): boolean {
    const lock = lockOf(tab);
    if (lock) tip(lock);
    if (lock || tab === this.tab) return false;
    this.#turnTo(tab);
    this.#animation.changePicture(housePicture(tab));
    return true;
  }

  /** Updates the prices, the red dot for tickets and the locks. */
  update(): void {
    const { tabs, locks } = this.#parts;
    showPrices(this.#parts, this.tab);
    tabs.showRedDot(TABS.indexOf('choujiangquan'), itemCount(ITEM.luckyTicket) > 0);
    for (const [index, lock] of locks.children.entries()) lock.active = lockOf(TABS[index]) !== undefined;
  }

  buy(times: Times): void {
    if (!checkConnect()) this.#showResult(draw(this.tab, times));
  }

  drawForVideo(): void {
    const refusal = videoRefusal();
    if (refusal) tip(refusal);
    else watchVideo(() => this.#showResult(drawForVideo()));
  }

  #turnTo(tab: LuckyTab): void {
    const { prizes, album } = this.#parts;
    this.tab = tab;
    for (const old of [...prizes.children]) old.destroy();
    prizes.add(prizeRow(previewsOf(tab)));
    album.active = tab === 'chengPao' || tab === 'choujiangquan';
    showPrices(this.#parts, tab);
  }

  /** Shows the prizes of a draw, or the reason why it was refused. */
  #showResult(result: Gain[] | string): void {
    if (typeof result !== 'string') {
      this.#showPrizes(result);
      return;
    }
    GameAudio?.playEff('refused');
    tip(result);
  }

  #showPrizes(gains: readonly Gain[]): void {
    // Keep the tab of the draw: it may change during the animation, when the player's ticket pack arrives.
    const { tab } = this;
    this.#window.busy = true;
    this.#animation.playDraw(bestPicture(tab, gains), gains.length > 1, () => {
      this.#window.busy = false;
      openPrizes(tab, gains);
    });
  }
}

/** Switches to the tab for tickets as soon as the player has bought the pack with tickets. */
function watchTicketPack(window: GameWindow, { tabs }: LuckyParts): void {
  if (packSecondsLeft('ticketPack') <= 0) return;
  watchRecords(
    window,
    () => PlayerInfo.userData.zhanbubuyTime,
    (end) => {
      if (end === 0) tabs.choose(TABS.indexOf('choujiangquan'));
    },
  );
}

/** Opens the lucky house, 幸运屋, where players draw prizes for diamonds, tickets and points. */
export function zhanbu(first?: LuckyTab): GameWindow | undefined {
  grantDailyTickets();
  const { node, parts } = luckyLayout();
  const window = new FullScreenWindow(node, (space) => arrangeLucky(parts, space));
  const house = new LuckyHouse(window, parts);

  watchRecords(
    window,
    () => PlayerInfo.revision,
    () => house.update(),
  );
  setUpPackButton(parts.offerBtn, 'ticketPack');
  parts.tabs.onChoose = (index) => house.choose(TABS[index]);
  if (first) parts.tabs.choose(TABS.indexOf(first));
  watchTicketPack(window, parts);
  parts.one.tapped = () => (costsVideo(house.tab) ? house.drawForVideo() : house.buy(1));
  parts.ten.tapped = () => house.buy(10);
  parts.help.tapped = () =>
    costsVideo(house.tab) ? tip('可以抽取技能和科技碎片') : Main.open('zhanbuOdds', house.tab);
  parts.album.tapped = () => Main.open('zhanbuGods');
  onTap(parts.close, () => window.close());
  window.newDay = grantDailyTickets;
  return window;
}
