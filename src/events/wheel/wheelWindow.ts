import { itemCount } from '../../core/bag.ts';
import { checkConnect } from '../../core/connection.ts';
import { canPay } from '../../core/costs.ts';
import { percent } from '../../core/percent.ts';
import { hideAct, showAct } from '../../core/popupActs.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { type WheelSector, wheel } from '../../data/wheel.ts';
import type { Node } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { GameAudio, game, Main, PlayerInfo } from '../../singletons.ts';
import { PAIR_X } from '../../ui/button.ts';
import { lookOf, nameInSentence } from '../../ui/gainLook.ts';
import { GameWindow } from '../../ui/gameWindow.ts';
import { onTap } from '../../ui/tap.ts';
import { TextPopup } from '../../ui/textPopup.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { WheelAnimation } from './wheelAnimation.ts';
import { smallWheel, type WheelParts, wheelLayout } from './wheelLayout.ts';
import { costOf, gainOf, poolSize, type SpinResult, sharedPool, spin, type Times } from './wheelRules.ts';

/** Interval at which the size of the diamond pool is updated on screen, in seconds. */
const POOL_INTERVAL = 10;

function nameOf(sector: WheelSector): string {
  if ('share' in sector) return `${percent(sector.share)}奖池`;
  const { gain } = sector;
  const name = gain.kind === 'tower' ? '塔楼' : nameInSentence(gain);
  return `${name}x${lookOf(gain).count}`;
}

/** Like `nameOf`, but adds the current number of diamonds to a share of the pool. */
const fullNameOf = (sector: WheelSector): string =>
  'share' in sector ? `${nameOf(sector)}（${lookOf(gainOf(sector)).count}钻石）` : nameOf(sector);

const pictureOf = (sector: WheelSector): string => lookOf(gainOf(sector)).picture ?? 'talou/base/1';

function showPrices({ oneBtnPrice, tenBtnPrice, tickets, diamonds }: WheelParts): void {
  for (const [price, times] of [
    [oneBtnPrice, 1],
    [tenBtnPrice, 10],
  ] as const) {
    const cost = costOf(times);
    const usesTickets = cost.kind === 'item';
    price.icon = usesTickets ? `item/${cost.id}` : 'icon/diamond';
    price.text = usesTickets ? `x${times}` : String(cost.num);
    price.unaffordable = !canPay(cost);
  }
  const ticketCount = itemCount(ITEM.wheelTicket);
  tickets.active = ticketCount > 0;
  tickets.text = `剩余${ticketCount}张`;
  diamonds.x = ticketCount > 0 ? PAIR_X : 0;
}

/** A window without a panel: its content grows and shrinks over the dimmed page. */
class WheelWindow extends GameWindow {
  readonly #bg: Node;

  constructor({ node, parts }: ReturnType<typeof wheelLayout>) {
    super();
    this.add(node);
    this.#bg = parts.bg;
  }

  protected override enter(done: () => void): void {
    showAct(this.#bg, done);
  }

  protected override leave(done: () => void): void {
    hideAct(this.#bg, done);
  }
}

/** Creates the window of the prize wheel (狂欢转盘): ten sectors, spins for tickets or diamonds. */
export function zhuanpan(): GameWindow {
  const layout = wheelLayout();
  const { parts } = layout;
  const { plate, poolLb, oneBtn, tenBtn } = parts;
  const node = new WheelWindow(layout);
  const animation = new WheelAnimation(parts);

  const setSpinning = (isSpinning: boolean) => {
    node.busy = isSpinning;
    oneBtn.enabled = !isSpinning;
    tenBtn.enabled = !isSpinning;
  };
  const showPrizes = ({ gains }: SpinResult) => {
    setSpinning(false);
    Main.open('getGiftItem', gains, {
      named: true,
      prize: smallWheel(),
      closed: () => gains.some(({ kind }) => kind === 'item') && tip('道具已放入背包'),
    });
  };
  const showRefusal = (text: string) => {
    setSpinning(false);
    GameAudio?.playEff('refused');
    tip(text, { timeScale: 1.5 });
  };
  const buy = (times: Times) => {
    if (checkConnect()) return;
    setSpinning(true);
    spin(times, (result) => {
      if (typeof result === 'string') return showRefusal(result);
      if (times === 10) return showPrizes(result);
      // The prizes are already granted. Hide them from the currency counters until the wheel has stopped.
      const updateCounters = game.hideUntilLanded(result.gains);
      animation.spinTo(result.sectors[0], () => {
        updateCounters();
        showPrizes(result);
      });
    });
  };

  const showPool = () => {
    poolLb.text = `${sharedPool ? '全服钻石奖金池' : '钻石奖池'}：${poolSize()}`;
  };
  showPool();
  tween(poolLb).wait(POOL_INTERVAL).call(showPool).repeat().start();
  watchRecords(
    node,
    () => PlayerInfo.userData.stage,
    () => {
      for (const [index, sector] of wheel.entries()) plate.prizes[index].show(pictureOf(sector), nameOf(sector));
    },
  );
  watchRecords(
    node,
    () => PlayerInfo.revision,
    () => showPrices(parts),
  );
  oneBtn.tapped = () => buy(1);
  tenBtn.tapped = () => buy(10);
  parts.qBtn.tapped = () => Main.open('zhuanpanOdds');
  onTap(parts.close, () => node.close());
  return node;
}

/** Creates the popup with the odds. They come from the same table as the draw. */
export function zhuanpanOdds(): GameWindow {
  const lines = wheel.map((sector, index) => `${index + 1}、${fullNameOf(sector)}｜概率${sector.chance}%`);
  const hint = sharedPool ? '\n\n温馨提示：每日早上4点将会重置钻石池' : '';
  return new TextPopup('【概率公示】', [['', `${lines.join('；\n')}。${hint}`]], 27);
}
